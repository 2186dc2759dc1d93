import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';

const refuse = (...syntax) => ({ 'no-restricted-syntax': ['error', ...syntax] });
const lostFailure = {
  selector: ":not(AwaitExpression, MemberExpression) > CallExpression[callee.property.name='finally']",
  message: 'Nobody hears when this fails. Await it, or write an async function with try and finally.',
};

/** Below src/app, from the ground up. All other folders are areas. */
const layers = ['core', 'services', 'shared'];
/** Who leaves a folder may only enter the layers named: the import climbs as many steps as the file lies deep. */
const border = (folder, ...known) =>
  ['', '*/', '*/*/'].map((below, i) => ({
    files: [`src/app/${folder}/${below}*.ts`],
    rules: refuse(lostFailure, {
      selector: `[source.value=/^(\\.\\..){${i + 1}}(?!\\.\\.|(${known.join('|')})\\b)/]`,
      message: `May import ${known.join(', ')} only: see the table of folders in ARCHITECTURE.md.`,
    }),
  }));

export default tseslint.config(
  { ignores: ['dist', 'dist-test', 'android', 'ios', 'node_modules', 'test-results', '.angular'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended, ...tseslint.configs.stylistic, ...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      // What the server sends has no type of ours.
      '@typescript-eslint/no-explicit-any': 'off',
      '@typescript-eslint/no-empty-function': 'off',
      '@typescript-eslint/no-non-null-assertion': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      // Classes and selectors carry the names that the other parts of the system know them by.
      '@angular-eslint/component-class-suffix': 'off',
      '@angular-eslint/no-input-rename': 'off',
    },
  },
  { files: ['src/**/*.ts'], rules: refuse(lostFailure) },
  border('*', ...layers),
  ...layers.map((layer, i) => border(layer, ...layers.slice(0, i + 1))),
  { files: ['src/app/fixtures/**/*.ts'], rules: refuse(lostFailure) },
  {
    files: ['**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
  },
);

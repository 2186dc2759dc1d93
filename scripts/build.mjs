// npm run build: the production bundle, marked with the time it was made. Arguments go to `ng build`.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { rolldown } from 'rolldown';

/**
 * The ISO time is cut after the minutes: 2025-03-04T05:06:07.000Z becomes "2025-03-04 05:06". It
 * is in UTC, as the mark says.
 */
const time = new Date().toISOString().slice(0, 16).replace('T', ' ');
const args = ['build', '--stats-json', '--define', `BUILD_TIME='${time} UTC'`, ...process.argv.slice(2)];
/**
 * Only stdout is piped, because the folder of the build is read from it below. It therefore shows
 * when the build is over.
 */
const { status, stdout } = spawnSync('node_modules/.bin/ng', args, { stdio: ['inherit', 'pipe', 'inherit'], encoding: 'utf8' });
console.log(stdout);
// A build ended by a signal has the status null and stops here as well.
if (status !== 0) process.exit(1);

// Over a mobile line each file costs more than what is in it: those that the first pages need are joined.
const [, output] = /Output location: (.*)/.exec(stdout);
/**
 * The subfolder comes first, since the folder above it exists too.
 */
const folder = [join(output, 'browser'), output].find(existsSync);
const stats = join(output, 'stats.json');
const { outputs } = JSON.parse(readFileSync(stats, 'utf8'));

/** The files that hold these sources, and all that they import. */
function filesOf(...sources) {
  const holds = (file) => Object.keys(outputs[file].inputs).some((input) => sources.some((source) => input.endsWith(source)));
  const files = new Set(Object.keys(outputs).filter(holds));
  // The set grows while it is walked, and the loop also reaches what was added, so imports of
  // imports are followed. Lazy imports have another kind and stay out.
  for (const file of files) for (const { path, kind } of outputs[file].imports) if (kind === 'import-statement') files.add(path);
  return files;
}
const storage = '@capacitor/preferences/dist/esm/web.js';
const framework = filesOf('src/main.ts');
const login = filesOf(storage, 'src/app/start/login.page.ts', 'src/app/start/privacy-acceptance.page.ts');
const home = filesOf(storage, 'src/app/core/icons.ts', 'src/app/home/routes.ts', 'src/app/home/tabs.page.ts', 'src/app/home/home.page.ts');
/**
 * Gives the group of a module, or null to leave it ungrouped. The order counts: what the framework
 * needs is never grouped, and what both login and home need goes to "start".
 */
function name(id) {
  const file = id.split('/').at(-1);
  if (framework.has(file)) return null;
  if (login.has(file)) return home.has(file) ? 'start' : 'login';
  return home.has(file) ? 'home' : null;
}

const main = Object.keys(outputs).find((file) => outputs[file].entryPoint === 'src/main.ts');
const bundle = await rolldown({ input: { main: join(folder, main) }, preserveEntrySignatures: 'allow-extension' });
const { output: chunks } = await bundle.generate({
  minify: { mangle: true, compress: false },
  entryFileNames: '[name]-[hash].js',
  chunkFileNames: '[name]-[hash].js',
  codeSplitting: { includeDependenciesRecursively: false, groups: [{ name }] },
});
// The new code is in memory by now. Deleting has to come before writing, as the new main file
// matches this pattern too.
for (const file of Object.keys(outputs)) if (/^(chunk|main)-.*\.js$/.test(file)) rmSync(join(folder, file));
for (const { fileName, code } of chunks) writeFileSync(join(folder, fileName), code);
rmSync(stats);

/**
 * Throws when no chunk has that name, so each group named below must have got at least one file.
 */
const preload = (name) => `<link rel="modulepreload" href="${chunks.find((chunk) => chunk.name === name).fileName}">`;
const index = join(folder, 'index.html');
/**
 * `$&` puts the matched tag back, so the link lands just inside the template.
 */
const html = readFileSync(index, 'utf8')
  .replace(main, chunks.find(({ isEntry }) => isEntry).fileName)
  .replace('</head>', `${preload('rolldown-runtime')}${preload('start')}</head>`)
  .replace('<template id="login-files">', `$&${preload('login')}`)
  .replace('<template id="home-files">', `$&${preload('home')}`);
writeFileSync(index, html);

// npm test: everything that CI checks. `npm test -- requests` runs only the browser tests whose file or title says so.
import { spawn } from 'node:child_process';
import { stripVTControlCharacters } from 'node:util';
import { chromium } from './chromium.mjs';
import { install } from './install.mjs';

install();
const CHROMIUM = chromium();
const bin = (name) => `node_modules/.bin/${name}`;
const failed = [];
const counts = { passed: 0, flaky: 0, failed: 0 };

/** Runs one step; its output shows when it is over, so that steps side by side stay readable. */
function step(title, command, ...args) {
  const started = Date.now();
  return new Promise((done) => {
    const child = spawn(command, args, {
      env: { ...process.env, CHROMIUM, CI: 'true', FORCE_COLOR: '0', TZ: 'Europe/Berlin' },
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    let output = '';
    child.stdout.on('data', (text) => (output += text));
    child.stderr.on('data', (text) => (output += text));
    child.on('close', (code) => {
      output = stripVTControlCharacters(output);
      console.log(`${code ? '✗' : '✓'} ${title} (${Math.round((Date.now() - started) / 1000)} s)`);
      if (code) failed.push({ title, output });
      done(output);
    });
  });
}
function count(output) {
  const tests = output.match(/^\s*Tests\s.*$/m)?.[0] ?? output;
  for (const outcome of Object.keys(counts)) counts[outcome] += Number(tests.match(new RegExp(`(\\d+) ${outcome}`))?.[1] ?? 0);
}
/** Those that passed only when they were tried again: each may hide a fault. */
const unsteady = (output) => output.match(/^ *\d+ flaky\n((?: {4}.*\n?)+)/m)?.[1].replace(/ *─*$/gm, '');

const only = process.argv.slice(2);
const checks = () => [
  step('lint', bin('eslint'), '--max-warnings', '0', '.'),
  step('format', bin('prettier'), '--check', '--log-level=warn', '.'),
  step('types of server and tests', bin('tsc'), '-p', 'tsconfig.node.json'),
  step('unit tests', bin('ng'), 'test').then(count),
  step('production build', 'node', 'scripts/build.mjs'),
];
await Promise.all([
  ...(only.length ? [] : checks()),
  step('build for the browser tests', 'node', 'scripts/build.mjs', '--configuration', 'production,fixtures'),
]);
let again;
if (!failed.some(({ title }) => title.startsWith('build'))) {
  const output = await step('browser tests', bin('playwright'), 'test', ...only);
  count(output);
  again = unsteady(output);
}

for (const { title, output } of failed) console.log(`\n――― ${title} failed ―――\n${output.trim().slice(-20_000)}`);
if (again) console.log(`\nPassed only at a second try:\n${again}`);
if (failed.length) console.log(`\nFailed: ${failed.map(({ title }) => title).join(', ')}`);
console.log(`\n${counts.passed + counts.flaky} passed, ${counts.failed} failed`);
process.exit(failed.length ? 1 : 0);

// npm run phone: builds the app and brings the projects in android/ and ios/ up to date, whatever Node.js is installed.
import { execSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { install } from './install.mjs';

install();
execSync('npm run build', { stdio: 'inherit' });
const { version } = JSON.parse(readFileSync('node_modules/@capacitor/android/package.json', 'utf8'));
// Capacitor's command line asks for Node.js 24.
const node = parseInt(process.versions.node, 10) < 24 ? '--package=node@24' : '';
execSync(`npm exec --yes ${node} --package=@capacitor/cli@${version} -- cap sync`, {
  stdio: 'inherit',
  env: { ...process.env, CAP_TELEMETRY_DISABLED: '1' },
});

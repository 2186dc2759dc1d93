// Installs the packages that the lock file names, unless they are there already.
import { execSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';

const INSTALLED = 'node_modules/.package-lock.json';
const packages = (file) => JSON.parse(readFileSync(file, 'utf8')).packages;

/**
 * Compares the lock file with the copy npm keeps of what it installed. The entry with the empty
 * path is the project itself, and optional packages may be absent. A single missing or different
 * version makes this false.
 */
function complete() {
  if (!existsSync(INSTALLED)) return false;
  const installed = packages(INSTALLED);
  const wanted = Object.entries(packages('package-lock.json')).filter(([path, { optional }]) => path && !optional);
  return wanted.every(([path, { version }]) => installed[path]?.version === version);
}

export function install() {
  if (complete()) return;
  console.log('Installing packages …');
  execSync('npm ci --no-audit --no-fund --loglevel=error', { stdio: 'inherit' });
}

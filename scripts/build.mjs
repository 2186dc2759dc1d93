// npm run build: the production bundle, marked with the time it was made.
import { spawnSync } from 'node:child_process';

const time = new Date().toISOString().slice(0, 16).replace('T', ' ');
const { status } = spawnSync('node_modules/.bin/ng', ['build', '--define', `BUILD_TIME='${time} UTC'`], { stdio: 'inherit' });
process.exit(status ?? 1);

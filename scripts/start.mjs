// npm start: the stand-in server with its demo data and the app with live reload, on one address. PORT chooses it.
import { spawn } from 'node:child_process';
import { install } from './install.mjs';

install();
const port = Number(process.env.PORT ?? 8100);
const standIn = port + 1000;

const run = (command, args, env) => spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...env } });
const children = [
  run('node_modules/.bin/tsx', ['watch', '--clear-screen=false', 'server/main.ts'], { PORT: standIn, APP: `http://localhost:${port}` }),
  run('node_modules/.bin/ng', ['serve', '--port', port, '--proxy-config', 'scripts/proxy.mjs'], { STAND_IN: standIn }),
];

const end = () => children.forEach((child) => child.kill());
process.on('SIGINT', end).on('SIGTERM', end);
children.forEach((child) => child.on('exit', end));

// npm start: the stand-in server with its demo data and the app with live reload, on one address. PORT chooses it.
import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { install } from './install.mjs';

install();
const port = Number(process.env.PORT ?? 8100);
const standIn = port + 1000;
const address = `http://localhost:${port}`;

const isTaken = (port) =>
  new Promise((done) => {
    const probe = createServer().once('error', ({ code }) => done(code === 'EADDRINUSE'));
    probe.listen(port, 'localhost', () => probe.close(() => done(false)));
  });
for (const needed of [port, standIn]) {
  if (!(await isTaken(needed))) continue;
  console.error(`Port ${needed} is in use. Choose another one, like: PORT=${port + 10} npm start`);
  process.exit(1);
}

const run = (command, args, env, stdout) =>
  spawn(`node_modules/.bin/${command}`, args, { stdio: ['inherit', stdout, 'inherit'], env: { ...process.env, ...env } });
const server = run('tsx', ['watch', '--clear-screen=false', 'server/main.ts'], { PORT: standIn, APP: address }, 'pipe');
const app = run('ng', ['serve', '--port', port, '--proxy-config', 'scripts/proxy.mjs'], { STAND_IN: standIn }, 'inherit');

let ended = false;
function end() {
  ended = true;
  server.kill();
  app.kill();
}
process.on('SIGINT', end).on('SIGTERM', end);
server.on('exit', end);
app.on('exit', end);

// The server names the address and the demo users: that comes last, below what the build says.
while (!ended && !(await fetch(address).catch(() => false))) await pause(300);
server.stdout.pipe(process.stdout);

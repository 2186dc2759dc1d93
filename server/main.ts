import { demoUsers, startServer } from './server';

const { url } = await startServer({ port: Number(process.env.PORT ?? 4310), dist: process.env.DIST });
console.log(`Stand-in server: ${url}`);
for (const { login, password, name, role } of demoUsers) console.log(`  ${login} / ${password}  ${name}, ${role}`);

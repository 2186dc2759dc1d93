/*
 * Starts the server on PORT, or 4310 without it, then prints its address and the demo logins.
 */
import { demoUsers, startServer } from './server';

const { PORT = 4310, DIST, APP } = process.env;
const { url } = await startServer({ port: Number(PORT), dist: DIST });
console.log(`Stand-in server: ${url}\nApp: ${APP ?? url}`);
for (const { login, password, name, role } of demoUsers) console.log(`  ${login} / ${password}  ${name}, ${role}`);

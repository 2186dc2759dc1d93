import { randomUUID } from 'node:crypto';
import { existsSync, readFileSync, statSync } from 'node:fs';
import { createServer, IncomingMessage, ServerResponse } from 'node:http';
import { AddressInfo } from 'node:net';
import { extname, join, normalize } from 'node:path';
import { buffer } from 'node:stream/consumers';
import { makeBasicData, BasicDataChange } from './basic-data';
import { makeFactory, Person } from './factory';
import { PushNode } from './push';
import { areas } from './resources';
import { now, Row, typed } from './rows';
import { Sessions } from './session';
import { Bytes, Call, find, Refused, Store, Upload } from './store';

export { demoUsers } from './factory/people';

const API = '/orbek/api/v1/';

/** Makes requests fail, or changes what the server knows. */
export interface Switch extends BasicDataChange {
  /** Start of "METHOD path?query", the path below api/v1/. The newest matching one counts. */
  match?: string;
  /** A status; "none": not done and no reply; "lost": done, but the reply is lost. */
  answer?: number | 'none' | 'lost';
  body?: unknown;
  /** Before the server looks at the request pass so many milliseconds, or this ends. */
  wait?: number | Promise<unknown>;
  /** For so long the reply is on its way: it tells what was true when it left. */
  late?: number | Promise<unknown>;
  /** How often it counts; until cleared unless told. */
  times?: number;
  /** All tokens have run out: 401 until refreshed. */
  expire?: boolean;
  /** Takes back all the above. */
  clear?: boolean;
  /** Sends a notification to the app of a person, named by login or code. */
  push?: { to: string; alert: string; type?: string; id?: number | string; quiet?: number };
  /** Breaks the sockets of the push node. */
  interrupt?: boolean;
}
export interface LogEntry {
  /** "METHOD path?query" */
  call: string;
  body: Row;
  /** Absent while the reply is outstanding, or when there was none. */
  status?: number;
}

/** Real servers leave them out, too. */
const withoutEmptyLists = (_name: string, value: unknown) => (Array.isArray(value) && !value.length ? undefined : value);

const pause = (time?: number | Promise<unknown>) => (typeof time === 'number' ? new Promise((resolve) => setTimeout(resolve, time)) : time);

/** No reply arrives. Without its beginning a browser may send the request again by itself. */
function breakOff(response: ServerResponse) {
  response.writeHead(200, { 'content-length': 1 }).flushHeaders();
  response.destroy();
}

/** Status and body of the reply. */
function attempt(call: string, answer: () => unknown): [status: number, body: unknown] {
  try {
    return [200, answer()];
  } catch (e) {
    if (e instanceof Refused) return [e.status, e.body];
    console.error(`Stand-in server: ${call}`, e);
    return [500, {}];
  }
}

/** The app looks for messages whenever it has time: whoever looks at the last call means another. */
const UNASKED = 'GET collaboration/discussions?p=1&q=';

/** A server with data of its own. With `dist` it serves the built app too. */
export async function startServer({ port = 0, dist = '' } = {}) {
  const log: LogEntry[] = [];
  const refused: string[] = [];
  let switches: Switch[] = [];
  let world = makeWorld();

  function makeWorld() {
    const factory = makeFactory();
    const basic = makeBasicData(factory);
    return {
      factory,
      basic,
      sessions: new Sessions(factory, basic.lastUpdate),
      store: new Store(areas.map((area) => area(factory))),
    };
  }
  /** The data as they were at the start; signed-in users have to sign in again. */
  function reset() {
    log.length = refused.length = 0;
    switches = [];
    node.interrupt(); // a page that was closed may count as connected for a while
    world = makeWorld();
  }
  function set(change: Switch) {
    if (change.clear) switches = [];
    if (change.expire) world.sessions.expire();
    world.basic.change(change);
    if (change.push) notify(change.push);
    if (change.interrupt) node.interrupt();
    if (change.match !== undefined) switches.unshift({ ...change });
  }

  function notify({ to, alert, type = '', id = '', quiet = 0 }: NonNullable<Switch['push']>) {
    const { people, notifications } = world.factory;
    const person = find({ rows: people, key: 'login', id: 'employee_code' }, to) as Person;
    const notice = { identifier: randomUUID(), user_id: person.employee_id, time: now() };
    const heard = node.connected(person.employee_push_id);
    notifications.push({ ...notice, content: alert, extra_type: type, extra_id: id, heard });
    node.send(person.employee_push_id, 'orb_push', { ...notice, alert, type, id, quiet });
  }

  function answer(method: string, address: URL, body: Row, authorization?: string): unknown {
    const path = address.pathname.slice(API.length).replace(/\/+$/, '');
    const { sessions, store, factory, basic } = world;
    switch (`${method} ${path}`) {
      case 'POST login':
        return sessions.login(body);
      case 'POST auth/refresh':
        return sessions.refresh(body);
      case 'POST password_lost':
        return sessions.passwordLost(body);
      case 'POST password_reset':
        return sessions.passwordReset(body);
    }
    const user = sessions.user(authorization);
    switch (`${method} ${path}`) {
      case 'POST auth/logout':
        sessions.logout(user);
        return { data: {} };
      case 'GET admin/basic_data':
        return { data: basic.read(user) };
    }
    const call: Call = {
      method,
      path,
      args: [],
      query: Object.fromEntries(address.searchParams),
      body,
      user,
      factory,
      config: basic.item,
      push: (to, event, content) => node.send(to.employee_push_id, event, content),
    };
    const reply = store.answer(call);
    return reply instanceof Bytes ? reply : JSON.parse(JSON.stringify(reply ?? null, withoutEmptyLists));
  }

  async function handleApi(request: IncomingMessage, response: ServerResponse, address: URL, body: Row) {
    const { method = 'GET', headers } = request;
    const entry: LogEntry = { call: `${method} ${address.pathname.slice(API.length).replace(/\/+$/, '')}${address.search}`, body };
    if (entry.call !== UNASKED) log.push(entry);
    const fault = switches.find((s) => entry.call.startsWith(s.match!) && s.times !== 0);
    if (fault?.times) fault.times--;
    await pause(fault?.wait);
    if (fault?.answer === 'none') return breakOff(response);
    const [status, reply] = attempt(entry.call, () => {
      if (typeof fault?.answer === 'number') throw new Refused(fault.answer, fault.body);
      return answer(method, address, body, headers.authorization);
    });
    const isFault = method !== 'GET' && [400, 404, 500].includes(status) && typeof fault?.answer !== 'number';
    if (isFault) refused.push(`${entry.call}: ${JSON.stringify(reply)}`);
    await pause(fault?.late);
    if (fault?.answer === 'lost') return breakOff(response);
    entry.status = status;
    return send(response, status, reply);
  }

  async function handle(request: IncomingMessage, response: ServerResponse) {
    const address = new URL(request.url ?? '/', 'http://localhost');
    response.setHeader('access-control-allow-origin', '*');
    // A browser repeats a request by itself when a connection that was kept open breaks: a switch would count it twice.
    response.shouldKeepAlive = false;
    if (request.method === 'OPTIONS') {
      response.setHeader('access-control-allow-methods', 'GET, POST, PUT, PATCH, DELETE');
      response.setHeader('access-control-allow-headers', request.headers['access-control-request-headers'] ?? '*');
      return response.writeHead(204).end();
    }
    const body = await readBody(request);
    if (address.pathname.startsWith(API)) return handleApi(request, response, address, body);
    const pushCall = PushNode.answers(address.pathname);
    if (pushCall) return send(response, ...attempt(pushCall, () => node.post(pushCall, request.headers.authorization, body)));
    return sendFile(response, dist, address.pathname);
  }
  // a request that breaks off, or that nobody can read, gets no reply
  const server = createServer((request, response) => void handle(request, response).catch(() => response.destroy()));
  const node = new PushNode(server, () => world.factory);
  await new Promise<void>((resolve) => server.listen(port, 'localhost', resolve));
  const { port: chosen } = server.address() as AddressInfo;

  return {
    url: `http://localhost:${chosen}`,
    port: chosen,
    log,
    /** What no server could take: a fault of the app, unless the test asks for it. */
    refused,
    set,
    reset,
    signIn: (login: string) => world.sessions.enter(login),
    /** Devices that registered themselves at the push node. */
    registrations: node.registrations,
    /** Whether the app of a person, named by login, hears the push node. */
    connected: (login: string) => node.connected(world.factory.people.find((p) => p.login === login)!.employee_push_id),
    /** The records, to look into and to change. */
    get factory() {
      return world.factory;
    },
    async close() {
      const closed = node.close();
      server.closeAllConnections();
      await closed;
    },
  };
}

async function readBody(request: IncomingMessage): Promise<Row> {
  const bytes = await buffer(request);
  const type = request.headers['content-type'] ?? '';
  if (type.startsWith('multipart/form-data')) {
    const form = await new Response(bytes, { headers: { 'content-type': type } }).formData();
    const fields = [...form].map(async ([name, value]) => [name, typeof value === 'string' ? value : await upload(value)]);
    return Object.fromEntries(await Promise.all(fields));
  }
  const text = bytes.toString();
  if (!/^\s*[[{]/.test(text)) return {};
  return typed(JSON.parse(text));
}

const upload = async (file: File) => new Upload(file.name, Buffer.from(await file.arrayBuffer()), file.type);

function send(response: ServerResponse, status: number, reply: unknown) {
  if (reply instanceof Bytes) return response.writeHead(status, { 'content-type': reply.type }).end(reply.content);
  return response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(reply));
}

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
};

/** A file of the built app; an address of the app itself gets its start page. */
function sendFile(response: ServerResponse, dist: string, path: string) {
  const wanted = join(dist, normalize(decodeURIComponent(path)));
  const file = dist && existsSync(wanted) && statSync(wanted).isFile() ? wanted : join(dist, 'index.html');
  if (!dist || (file !== wanted && extname(path)) || !existsSync(file)) return response.writeHead(404).end();
  return response.writeHead(200, { 'content-type': types[extname(file)] ?? 'application/octet-stream' }).end(readFileSync(file));
}

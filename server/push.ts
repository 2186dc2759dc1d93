import type { Server as HttpServer } from 'node:http';
import { Server } from 'socket.io';
import type { Row } from './rows';
import { Refused } from './store';

/** What the app's settings hold for this push node. */
const socketToken = 'stand-in-socket-token';
const credentials: Record<string, string> = { registration: 'mobile:registration', message_read: 'mobile:receipts' };

/** The push node: keeps a socket to every app that runs and hands it notifications and chat messages. */
export class PushNode {
  private io: Server;
  /** Devices as they registered themselves, for tests. */
  readonly registrations: Row[] = [];

  constructor(http: HttpServer) {
    this.io = new Server(http, { path: '/push/socket.io', cors: { origin: '*' } });
    this.io.on('connection', (socket) => {
      socket.on('authenticate', ({ token } = {}, acknowledge?: () => void) => {
        acknowledge?.();
        if (token === socketToken) socket.data.authenticated = socket.emit('authenticated');
        else socket.emit('unauthorized', { data: { type: 'UnauthorizedError' } });
      });
      socket.on('storeClientInfo', ({ push_id } = {}) => {
        if (socket.data.authenticated) socket.join(String(push_id));
      });
      socket.on('user_reconnect', () => {});
    });
  }

  send(push_id: string, event: 'orb_push' | 'orb_message_read', content: Row) {
    this.io.to(push_id).emit(event, content);
  }
  connected(push_id: string): boolean {
    return this.io.sockets.adapter.rooms.has(push_id);
  }
  /** Breaks all sockets; the apps connect again by themselves. */
  interrupt() {
    this.io.disconnectSockets(true);
  }

  /** POST …/api/v1/registration and …/api/v1/message_read */
  post(call: string, authorization: string | undefined, body: Row): Row {
    if (authorization !== `Basic ${Buffer.from(credentials[call]).toString('base64')}`) throw new Refused(401);
    if (call === 'registration') this.registrations.push(body);
    else this.send(body.author_push_id, 'orb_message_read', body);
    return {};
  }
  static answers(path: string): string | undefined {
    return /^(?:\/push)?\/api\/v1\/(registration|message_read)$/.exec(path)?.[1];
  }

  close() {
    return this.io.close();
  }
}

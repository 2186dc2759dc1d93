import type { Server as HttpServer } from 'node:http';
import { Server } from 'socket.io';
import type { Factory } from './factory';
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

  constructor(
    http: HttpServer,
    private factory: () => Factory,
  ) {
    this.io = new Server(http, { path: '/push/socket.io', cors: { origin: '*' } });
    this.io.on('connection', (socket) => {
      socket.on('authenticate', ({ token } = {}, acknowledge?: () => void) => {
        acknowledge?.();
        if (token === socketToken) socket.data.authenticated = socket.emit('authenticated');
        else socket.emit('unauthorized', { data: { type: 'UnauthorizedError' } });
      });
      socket.on('storeClientInfo', ({ push_id } = {}) => {
        if (!socket.data.authenticated) return;
        socket.join(String(push_id));
        for (const notice of this.waiting(String(push_id))) socket.emit('orb_push', notice);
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
  /** What a person was to be told while no app of his was running. */
  private waiting(push_id: string): Row[] {
    const { people, notifications } = this.factory();
    const person = people.find((p) => p.employee_push_id === push_id);
    return notifications
      .filter((notice) => notice.user_id === person?.employee_id && !notice.heard)
      .map(({ content: alert, extra_type: type, extra_id: id, ...notice }) => ({ ...notice, alert, type, id, quiet: 1 }));
  }
  /** Breaks all sockets; the apps connect again by themselves. */
  interrupt() {
    this.io.disconnectSockets(true);
  }

  /** POST …/api/v1/registration and …/api/v1/message_read */
  post(call: string, authorization: string | undefined, body: Row): Row {
    if (authorization !== `Basic ${Buffer.from(credentials[call]).toString('base64')}`) throw new Refused(401);
    if (call === 'registration') this.registrations.push(body);
    else {
      const thread = this.factory().threads.find(({ id }) => id === body.thread_id);
      const message = thread?.messages.find(({ id }: Row) => id === body.message_id);
      if (message && message.status !== 'read') message.status = body.status;
      this.send(body.author_push_id, 'orb_message_read', body);
    }
    return {};
  }
  static answers(path: string): string | undefined {
    return /^(?:\/push)?\/api\/v1\/(registration|message_read)$/.exec(path)?.[1];
  }

  close() {
    return this.io.close();
  }
}

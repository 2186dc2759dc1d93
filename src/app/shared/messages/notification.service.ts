import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';
import type { Socket } from 'socket.io-client';
import { BasicService } from '../../core/basic.service';
import { HttpErrorInfo } from '../../core/failure';
import { settings } from '../../core/settings';
import { StorageService } from '../../core/storage.service';
import { UserService } from '../../core/user.service';
import { Api, url } from '../../services/api';
import { BadgeService, LocalNotificationService } from '../../services/device/notices';
import { PushRegistration } from '../../services/device/push';
import { PushNode } from '../../services/push-node';
import type { ChatMessage } from './chat';
import { ChatsService } from './chats.service';

export interface Notification {
  read: boolean;
  user_id: number | string;
  time: string;
  /** The text shown */
  alert: string;
  /** What it is about: decides the page that it opens. */
  type: string;
  /** The record that it is about */
  id: number | string;
  identifier?: string;
  /** 0: the phone announces it. */
  quiet?: number;
}
/** What the push node sends: a notification, or a chat message of type "chat". */
type PushEvent = Omit<Notification, 'read'> & { object?: ChatMessage };

/** The customer's setting: 1 where the server is asked for notifications. */
const ASKS = 29;
const POLL = 60_000;
const RECONNECT = 1000;
/** After so long it is tried again to read what was missed. */
const PAUSE = 10_000;
/** Under this name the phone keeps which notifications of the server's list it has announced. */
const ANNOUNCED = 'announced';

/** Keeps the connection to the push node while somebody is signed in, and what it tells. */
@Injectable({ providedIn: 'root' })
export class NotificationService {
  private api = inject(Api);
  private badge = inject(BadgeService);
  private basic = inject(BasicService);
  private chats = inject(ChatsService);
  private node = inject(PushNode);
  private phone = inject(LocalNotificationService);
  private registration = inject(PushRegistration);
  private storage = inject(StorageService);
  private userService = inject(UserService);
  private socket?: Socket;
  private poll?: ReturnType<typeof setInterval>;
  /** The server refuses to be asked for notifications, and the user knows. */
  private isRefused = false;

  /** Newest first; kept only while the app runs. */
  readonly notifications: Notification[] = [];
  readonly node_url = this.node.url;
  statusPushServer: 'off' | 'authenticate' | 'connected' | 'unauthorized' = 'off';

  /** On a slow line the first page comes first; the push node can wait. */
  private readonly pageShows = firstValueFrom(inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd)));

  constructor() {
    this.pageShows.then(() => this.updateBadge()); // the icon may still show the number of the last run
    const { online, offline, ended } = this.userService;
    offline.subscribe(() => this.startCheckNotification());
    online.subscribe(async () => {
      this.startCheckNotification();
      await this.pageShows;
      await this.connectLocalNode();
    });
    ended.subscribe(() => {
      this.stopCheckNotification();
      this.disconnectLocalNode();
      this.phone.clear(); // they are not for the next user
    });
  }

  async connectLocalNode() {
    if (!this.node_url) return;
    const push_id = await this.getPushId();
    if (!push_id) return;
    this.chats.my_push_id = push_id;
    this.registration.register(push_id).catch(() => {}); // notifications then come only while the app runs
    const { io } = await import('socket.io-client');
    this.disconnectLocalNode();
    this.listen((this.socket = io(this.node_url, { path: '/push/socket.io' })), push_id);
  }
  disconnectLocalNode() {
    this.socket?.disconnect();
    this.statusPushServer = 'off';
  }
  private async getPushId(): Promise<string | undefined> {
    const { push_id } = this.userService.user;
    if (push_id && !['undefined', 'null'].includes(push_id)) return push_id;
    return (await this.userService.getPushID()).data.employee_push_id;
  }

  /** Reads what the push node could not tell; on a weak line until that works. */
  private async catchUp() {
    try {
      await this.chats.catchUp();
    } catch (e) {
      const isMissed = (e as HttpErrorInfo).noAnswer && this.statusPushServer === 'connected';
      if (isMissed) setTimeout(() => this.catchUp(), PAUSE);
    }
  }
  private listen(socket: Socket, push_id: string) {
    let lost = false;
    socket.on('connect', () => {
      socket.emit('authenticate', { token: settings.socketToken }, () => {
        if (this.statusPushServer === 'off') this.statusPushServer = 'authenticate';
      });
      if (lost) socket.emit('user_reconnect');
    });
    socket.on('authenticated', () => {
      socket.emit('storeClientInfo', { push_id, device: 'mobile' });
      this.statusPushServer = 'connected';
      void this.catchUp(); // a page may have been read before the first connection, too
    });
    socket.on('unauthorized', (refusal) => {
      this.statusPushServer = 'unauthorized';
      console.error('Push node:', refusal?.data?.type);
    });
    socket.on('disconnect', (reason) => {
      const refused = this.statusPushServer === 'unauthorized';
      this.statusPushServer = 'off';
      lost = true;
      // A lost connection comes back by itself, but not one that the node has ended, as it does when it is restarted.
      if (reason === 'io server disconnect' && !refused) setTimeout(() => socket === this.socket && socket.connect(), RECONNECT);
    });
    socket.on('orb_push', (event) => this.receive(event));
    socket.on('orb_message_read', (notice) => this.chats.updateMessageExist(notice));
  }

  receive({ object, ...notification }: PushEvent) {
    if (notification.type !== 'chat') this.add(notification);
    else if (object && !this.has(notification.identifier)) this.chats.receive(object);
  }
  /** A notification may come twice: by push, and by asking the server. */
  private add(notification: Omit<Notification, 'read'>) {
    if (this.has(notification.identifier)) return;
    this.notifications.unshift({ ...notification, read: false });
    this.updateBadge();
    if (notification.quiet === 0) this.phone.localNotification(notification.alert);
  }
  private has(identifier?: string): boolean {
    return !!identifier && this.notifications.some((known) => known.identifier === identifier);
  }

  /** Where the server is set so, it is also asked for notifications, now and each minute. */
  startCheckNotification() {
    this.stopCheckNotification();
    if (this.basic.getConfigInt(ASKS) !== 1) return;
    this.checkNotification();
    this.poll = setInterval(() => this.checkNotification(), POLL);
  }
  stopCheckNotification() {
    clearInterval(this.poll);
  }
  async checkNotification() {
    try {
      const { items } = (await this.api.get(url`admin/employees/${this.userService.user.code}/notifications/`)).data;
      const announced: string[] = (await this.storage.get(ANNOUNCED)) ?? [];
      for (const { content, extra_type, extra_id, user_id, time, identifier } of items) {
        const quiet = announced.includes(identifier) ? 1 : 0;
        this.add({ user_id, time, alert: content, type: extra_type, id: extra_id, identifier, quiet });
      }
      const listed = items.map(({ identifier }: Notification) => identifier);
      await this.storage.set(ANNOUNCED, listed);
      this.isRefused = false;
    } catch (e) {
      if (this.isRefused || (e as HttpErrorInfo).noAnswer) return; // nobody wants to be told so each minute
      this.isRefused = true;
      throw e;
    }
  }

  getNbUnread(): number {
    return this.notifications.filter(({ read }) => !read).length;
  }
  updateBadge() {
    this.badge.set(this.getNbUnread());
  }
  search(opened: Notification) {
    opened.read = true;
    this.updateBadge();
  }
}

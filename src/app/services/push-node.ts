import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { answer } from '../core/failure';
import { settings } from '../core/settings';

/** The push node's HTTP side; its socket is `NotificationService`'s. */
@Injectable({ providedIn: 'root' })
export class PushNode {
  private http = inject(HttpClient);
  /** Scheme and host. Empty where the deployment has no push node: then there is neither push nor chat by push. */
  readonly url = settings.pushNode && new URL(settings.pushNode).origin;

  register(device: object) {
    this.tell(settings.pushNode, 'registration', settings.registrationCredential, device);
  }
  /** That a chat message has arrived, or was read. */
  confirm(receipt: object) {
    this.tell(this.url, 'message_read', settings.receiptCredential, receipt);
  }

  /** A failed call is told to nobody: the user has not asked for it, and could do nothing about it. */
  private tell(address: string, call: string, credential: string, content: object) {
    if (!address) return;
    const headers = { Authorization: `Basic ${btoa(credential)}` };
    answer(this.http.post(`${address}/api/v1/${call}`, content, { headers })).catch(() => {});
  }
}

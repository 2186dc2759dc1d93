import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { Id } from '../core/id';
import { words } from '../core/labels';
import { UserService } from '../core/user.service';

/** What the customer's numbered settings mean for stores. Nobody else needs to know their numbers. */
@Injectable({ providedIn: 'root' })
export class StockSettings {
  private basic = inject(BasicService);
  private userService = inject(UserService);

  /** The server's workflows: who may look at a document first, and who validates it. */
  readonly workflows = {
    receipt: { preSubmit: 40, submit: 11 },
    issue: { preSubmit: 24, submit: 12 },
    return: { submit: 13 },
    adjustment: { submit: 14 },
  };

  /** A spare part lies in one store; otherwise each of several has its own quantity of it. */
  oneStock = this.basic.getConfigInt(71, 1) === 0;
  album = this.basic.hasAlbum;

  /** Who takes or brings a tool: whether that is the user himself unless told, and always. */
  borrower = { isUser: this.basic.getConfigInt(40) > 0, isFixed: this.basic.getConfigInt(40) === 2 };
  /** Tools are lent for a work order only. */
  toolNeedsWorkOrder = this.basic.getConfigInt(84) === 1;

  /** Documents that are looked at twice: 0 for one stage of approval. */
  stages = { receipt: this.basic.getConfigInt(132), issue: this.basic.getConfigInt(66), return: 0, adjustment: 0 };
  /** Who writes an issue or a return: whether he is its requester unless told, and always. */
  requester = { isUser: this.basic.getConfigInt(39) > 0, isFixed: this.basic.getConfigInt(39) === 2 };
  /** Whoever validates an issue or a return may sign it, or must. */
  signature = { offered: this.basic.getConfigInt(95) !== 0, required: this.basic.getConfigInt(95) === 1 };
  /** Every part of an issue is scanned before it is validated. */
  scansIssue = this.basic.getConfigInt(142) === 1;
  /** Where an issue may go, by the number of the destination. */
  destinations = this.basic.getConfigIntArray(122, [1, 1, 1, 0, 0, 0]).map((flag) => flag === 1);
  issueCostCentre = this.basic.getConfigInt(70) === 1;
  currency = this.basic.getConfigString(12, '¥');

  /** The user's own store, with which new records start. Not everybody has one. */
  get ownStock(): { id: Id | null; label: string } {
    const { id, code, name } = this.userService.user.stock;
    return id === -1 ? { id: null, label: '' } : { id, label: words(code, name) };
  }
}

import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { Id } from '../core/id';
import { UserService } from '../core/user.service';

/** What the customer's numbered settings mean for stores. Nobody else needs to know their numbers. */
@Injectable({ providedIn: 'root' })
export class StockSettings {
  private basic = inject(BasicService);
  private userService = inject(UserService);

  /** User rights on pages. */
  readonly rights = { articles: 6, spareParts: 14, profiles: 34, movements: 35, tools: 45 };

  /** A spare part lies in one store; otherwise each of several has its own quantity of it. */
  oneStock = this.basic.getConfigInt(71, 1) === 0;
  /** Pictures may come from the phone's album. */
  album = this.basic.getConfigInt(31) === 0;

  /** Who takes or brings a tool: whether that is the user himself unless told, and always. */
  borrower = { isUser: this.basic.getConfigInt(40) > 0, isFixed: this.basic.getConfigInt(40) === 2 };
  /** Tools are lent for a work order only. */
  toolNeedsWorkOrder = this.basic.getConfigInt(84) === 1;

  /** The customer's own fields of a kind of record, but for those that are switched off. */
  freeFields(module: string) {
    return this.basic.getFreefields(module).filter(({ status }) => Number(status) !== 0);
  }

  /** The user's own store, with which new records start. Not everybody has one. */
  get ownStock(): { id: Id | null; label: string } {
    const { id, code, name } = this.userService.user.stock;
    return id === -1 ? { id: null, label: '' } : { id, label: `${code} ${name}` };
  }
}

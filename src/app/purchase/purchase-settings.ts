import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';

/** What the customer's numbered settings mean for purchasing. Nobody else needs to know their numbers. */
@Injectable({ providedIn: 'root' })
export class PurchaseSettings {
  private basic = inject(BasicService);

  /** The server's workflows: who may look at a requisition first, and who validates it. */
  readonly workflows = { preSubmit: 37, submit: 4 };

  /** Requisitions are looked at once (0) or twice (1). */
  stages = this.basic.getConfigInt(120);
  /** Requisitions name the work order that needs the parts. */
  linksWorkOrders = this.basic.getConfigInt(80) === 1;
  currency = this.basic.getConfigString(12);
}

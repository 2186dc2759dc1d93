import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';

/** What the customer's numbered settings and the server's workflows mean for the tabs. Nobody else needs to know their numbers. */
@Injectable({ providedIn: 'root' })
export class HomeSettings {
  private basic = inject(BasicService);

  /** By these numbers the server grants who may do what. */
  readonly workflows = { validateRequests: 1, createWorkOrder: 5, allRequests: 15, preValidateRequests: 35 };
  /** By these the server grants who may do what with work orders of a kind. */
  readonly steps = { create: 5, all: 16, execute: 100, responsible: 101 };

  password = { length: this.basic.getConfig(18), level: this.basic.getConfig(112) };
}

import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';

/** What the customer's numbered settings mean for maintenance engineering. Nobody else needs to know their numbers. */
@Injectable({ providedIn: 'root' })
export class EngineeringSettings {
  private basic = inject(BasicService);

  /** The server's workflows: by them it grants who may do what. */
  readonly workflows = { releasePlan: 2, createWorkOrder: 5, validateProject: 7 };

  album = this.basic.hasAlbum;
}

import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';
import { UserService } from '../core/user.service';
import { rights } from './rights';

/** What the customer's numbered settings and the server's workflows mean for assets. Nobody else needs to know their numbers. */
@Injectable({ providedIn: 'root' })
export class AssetSettings {
  private basic = inject(BasicService);
  private userService = inject(UserService);

  /** By these numbers the server grants who may do what. */
  readonly workflows = {
    createWorkOrder: 5,
    create: 17,
    requestMovement: 19,
    decideMovement: 20,
    validateDisposal: 25,
    submitDisposal: 26,
  };

  /** The user gives a new asset its code; otherwise the server does. */
  codeIsTyped = this.basic.getConfigInt(85, 1) === 1;
  /** Assets are disposed of here. */
  hasDisposal = this.basic.getConfigIntArray(69, [0])[0] === 1;

  /** A new asset needs a grant beside the right. */
  get mayCreate(): boolean {
    return this.userService.getUserRight(rights.register) === 2 && this.userService.getWorkflow(this.workflows.create) === 1;
  }
  /** Roles that may put another asset in the place of one; 0 stands for all of them. */
  get mayExchange(): boolean {
    const roles = this.basic.getConfigIntArray(139);
    return String(roles) === '0' || roles.includes(Number(this.userService.user.role));
  }
}

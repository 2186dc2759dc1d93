import { Injectable, inject } from '@angular/core';
import { BasicService } from '../core/basic.service';

/** What the customer's numbered settings mean for requests. Nobody else needs to know their numbers. */
@Injectable({ providedIn: 'root' })
export class RequestSettings {
  private basic = inject(BasicService);
  private setting = (item: number) => this.basic.getConfigInt(item);

  /** Numbers of the server's workflows: by them it grants who may do what. */
  readonly workflows = { validate: 1, preValidate: 35, rate: 57, confirm: { PREV: 9, CORR: 10, IMP: 21 } as Record<string, number> };
  /** Numbers of the steps for which each kind of work order has workflows of its own. */
  readonly steps = { plan: 22 };

  // The form
  /** Offered specialities of which one may, or must, be chosen. */
  speciality = { shown: this.setting(10) !== 0, required: this.setting(10) === 2 };
  /** The form doesn't ask for the priority: whoever validates the request gives it. */
  validatorGivesPriority = this.setting(138) === 1;
  priorityRequired = this.setting(34) !== 1;
  impact = { ...this.detail(0), required: this.setting(33) === 1 };
  failureMode = this.detail(1);
  errorMessage = this.detail(2);
  descriptionRequired = this.setting(77) === 2;
  fileRequired = this.setting(118) === 1;
  /** A new request starts with a photo. */
  opensCamera = this.basic.getConfig(93) !== '0';
  /** Ids of what a new request starts with. */
  usualType = this.setting(125);
  usualSpeciality = this.setting(90);

  // From the validation to the confirmation
  /** Every request is looked at twice before work starts. */
  preValidates = this.setting(105) === 1;
  /** What is proposed for the plan of a new work order: the user as responsible, now as its start, two hours later as its target. */
  proposed = this.basic.getConfigIntArray(116, [1, 1, 1]).map((entry) => entry === 1);
  /** Who has planned the work order can hand it to people at once, himself among them. */
  allocates = this.setting(92) === 1;
  plannerWorks = this.setting(91) === 1;
  /** Types whose requesters may confirm the result: none, all, or a list of codes. */
  requesterConfirms = this.basic.getConfig(49);
  /** The people who did the work are rated: 0 no, 1 if the user likes, 2 before he confirms. */
  evaluation = this.setting(135);
  /** They are rated while he confirms. */
  confirmsWithRating = this.setting(146) !== 0;
  /** Corrective work is confirmed in front of the asset. */
  scansToConfirm = this.setting(148) === 1;

  private detail(place: number) {
    const rule = this.basic.getConfigIntArray(52)[place];
    return { hidden: rule === 1, required: rule === 2 };
  }
}

/*
 * Decides whether the questionnaire is offered and remembers on the device whether the user has
 * opened or hidden it. Two stored flags are read once at construction; `open` and `hide` write to
 * storage first and then change the field.
 */
import { Injectable, inject } from '@angular/core';
import { IabService } from '../core/iab.service';
import { settings } from '../core/settings';
import { StorageService } from '../core/storage.service';
import { TimeService } from '../core/time.service';
import { UserService } from '../core/user.service';

const OPENED = '2024_survey_opened';
const DISPLAYED = 'display_2024_survey';

/** The yearly questionnaire, held in Chinese until its end date. */
@Injectable({ providedIn: 'root' })
export class Survey {
  private iab = inject(IabService);
  private storage = inject(StorageService);
  private time = inject(TimeService);
  private userService = inject(UserService);
  /**
   * Both start as true, so nothing counts as new or visible until storage has answered. With
   * nothing stored, both then turn false.
   */
  opened = true;
  hidden = true;

  constructor() {
    this.storage.get(OPENED).then((opened) => (this.opened = opened === true));
    // The stored flag has the opposite sense: false means hidden.
    this.storage.get(DISPLAYED).then((displayed) => (this.hidden = displayed === false));
  }

  get offered(): boolean {
    const { address, end } = settings.survey;
    return !!address && this.userService.language === 'cn' && this.time.isAfter(end, this.time.now());
  }
  async open() {
    await this.storage.set(OPENED, true);
    this.opened = true;
    await this.iab.create(settings.survey.address);
  }
  async hide() {
    await this.storage.set(DISPLAYED, false);
    this.hidden = true;
  }
}

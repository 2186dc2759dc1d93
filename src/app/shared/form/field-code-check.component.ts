/*
 * Turns the shared `util.codeValid` into a line of text: 1 confirms the code, 2 to 4 refuse it,
 * and other values show nothing. The check of an entered code is started by the form, not here.
 */
import { Component, DestroyRef, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { UtilService } from '../../services/util.service';

const refusals: Record<number, string> = { 2: 'DIALOG.CODE_EXIST', 3: 'DIALOG.CODE_SPEC_CHAR', 4: 'DIALOG.CODE_TOO_LONG' };

/** Below the code of a new record: what the server says of it. */
@Component({
  selector: 'app-field-code-check',
  imports: [TranslatePipe],
  styles: `
    p {
      margin: 0;
      font-size: var(--orb-note);
      color: var(--orb-error);
    }
    .valid {
      color: color-mix(in srgb, var(--ion-color-success) 45%, var(--ion-text-color));
    }
  `,
  template: `
    @if (util.codeValid === 1) {
      <p class="valid">{{ 'DIALOG.CODE_VALID' | translate }}</p>
    } @else if (refusals[util.codeValid]) {
      <p>*{{ refusals[util.codeValid] | translate }}</p>
    }
  `,
})
export class FieldCodeCheckComponent {
  util = inject(UtilService);
  refusals = refusals;

  constructor() {
    // Runs on creation and again on destruction, because the verdict lies in the injected service
    // and not in this component.
    const forget = () => void this.util.checkCodeValid('', ''); // what an earlier page asked, or this one
    forget();
    inject(DestroyRef).onDestroy(forget);
  }
}

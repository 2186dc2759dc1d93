/*
 * Shows one row as a heading with smaller notes below it. Both come from functions of `related`
 * that are handed the row, so the component knows nothing of its fields.
 */
import { Component, Injector, Input, inject, runInInjectionContext } from '@angular/core';
import { IONIC } from '../../core/ionic';
import { UserService } from '../../core/user.service';
import type { Related } from './record-kind';

/** A record in the list of those that belong to another one. */
@Component({
  selector: 'app-related-row',
  imports: [IONIC],
  styles: `
    :host {
      flex: 1;
      min-width: 0;
    }
    ion-item > :host {
      padding-block: 10px;
    }
  `,
  template: `
    <ion-label class="ion-text-wrap">
      <h2>{{ userService.display(text) }}</h2>
      @for (note of related.notes?.(row); track $index) {
        @if (isLabelled(note)) {
          <p>{{ note[0] | translate }}: {{ userService.display(note[1]) }}</p>
        } @else if (note) {
          <p>{{ userService.display(note) }}</p>
        }
      }
    </ion-label>
  `,
})
export class RelatedRowComponent {
  private injector = inject(Injector);
  userService = inject(UserService);
  @Input({ required: true }) related!: Related;
  @Input({ required: true }) row!: object;

  get text(): string {
    // Rendering is no injection context, so `inject` would throw in `related.text` without this.
    // The template calls `notes` directly: there `inject` doesn't work.
    return runInInjectionContext(this.injector, () => this.related.text(this.row));
  }
  /**
   * A note like ['Phone', 12] shows as label and value; a plain string has no label, and an empty
   * one is left out.
   */
  isLabelled(note: unknown): note is [string, unknown] {
    return Array.isArray(note);
  }
}

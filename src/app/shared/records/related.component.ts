/*
 * Goes through `page.kind.related` and shows each entry as attachments, if it has `files`, or else
 * as a list of rows from `page.sections`. The page holds the data, decides whether it can be
 * written and removes rows; the address of a row and the group that is open are settled here.
 * `addressOf` serves both the template, which asks whether rows lead anywhere, and `open`, which
 * goes there.
 */
import { Component, Injector, Input, inject, runInInjectionContext } from '@angular/core';
import type { UrlTree } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import type { Id } from '../../core/id';
import { UI } from '../ui';
import type { Related } from './record-kind';
import type { RecordKindPage } from './record-kind-page';
import { RelatedRowComponent } from './related-row.component';

/** What belongs to a record: its files and lines, which are changed here, and others. */
@Component({
  selector: 'app-related',
  imports: [UI, RelatedRowComponent],
  template: `
    @for (related of page.kind.related; track related) {
      @if ('files' in related) {
        <app-attachments
          [kind]="related.files"
          [item_id]="page.item[related.id]"
          [about]="related.about ? page.item[related.about] : ''"
          [attachments]="page.sections['attachments']"
          [readonly]="!page.canWrite"
          [page]="page"
        />
      } @else {
        @let rows = page.sections[related.rows];
        @if (rows.length || !related.hidesEmpty) {
          <app-lines
            [heading]="related.title"
            [rows]="rows"
            [reading]="page.isReading"
            [canEdit]="!!related.line && page.canWrite && !(related.savedFirst && page.changed)"
            [fixed]="!rows.length || !addressOf(related, rows[0])"
            [section]="related.folds ? section : undefined"
            (sectionChange)="section = $event"
            (add)="open(related)"
            (open)="open(related, $event)"
            (remove)="page.remove(related, $event)"
          >
            <ng-template [rowOf]="rows" let-row><app-related-row [related]="related" [row]="row" /></ng-template>
          </app-lines>
        }
      }
    }
  `,
})
export class RelatedComponent {
  private injector = inject(Injector);
  private nav = inject(NavController);
  @Input({ required: true }) page!: RecordKindPage;
  /** The group that is open: none at first. */
  section = '';

  addressOf({ line, link, rows }: Related, row?: any): Id[] | UrlTree | undefined {
    const { kind, id } = this.page;
    // `link` goes before `line`. For a new line it gets an empty object, so it must cope with
    // missing fields. The template calls it too, with the first row, each time it is checked: it
    // mustn't change anything.
    if (link) return runInInjectionContext(this.injector, () => link(row ?? {}, this.page));
    // Matches the paths of `recordRoutes`: page "/purchase/supplier", id "S1", rows "contacts" and
    // a key of 7 give "/purchase/supplier/S1/contacts/7". Without a row the last part is missing,
    // which is the address for a new line. Without `line` the answer is undefined.
    return line && [kind.page, id!, rows, ...(row ? [row[line.key]] : [])];
  }
  open(related: Related, row?: any) {
    return this.nav.navigateForward(this.addressOf(related, row)!);
  }
}

import { Component, Input, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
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
          [page]="related.files"
          [item_id]="page.item[related.id]"
          [about]="related.about ? page.item[related.about] : ''"
          [attachments]="page.sections['attachments']"
          [readonly]="!page.canWrite"
          [record]="page"
        />
      } @else {
        @let rows = page.sections[related.rows] ?? [];
        @if (rows.length || !related.hidesEmpty) {
          <app-lines
            [title]="related.title"
            [rows]="rows"
            [canEdit]="!!related.line && page.canWrite"
            [fixed]="!related.line && !related.link"
            [section]="related.folds ? section : undefined"
            (sectionChange)="section = $event"
            (add)="open(related)"
            (open)="open(related, $event)"
            (remove)="page.remove($any($event)[related.line!.key])"
          >
            <ng-template [rowOf]="rows" let-row><app-related-row [related]="related" [row]="row" /></ng-template>
          </app-lines>
        }
      }
    }
  `,
})
export class RelatedComponent {
  private nav = inject(NavController);
  @Input({ required: true }) page!: RecordKindPage;
  /** The group that is open: none at first. */
  section = '';

  open({ line, link, rows }: Related, row?: any) {
    const { kind, id } = this.page;
    return this.nav.navigateForward(line ? [kind.page, id!, rows, ...(row ? [row[line.key]] : [])] : link!(row));
  }
}

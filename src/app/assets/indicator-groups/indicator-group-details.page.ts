/*
 * Shows one indicator of a group in the shared line form, to change it or to write a new one.
 * `load` reads the whole group and finds the line among its details, and it passes the group on so
 * that `isLocked` can judge by it. Both ways of saving go through the group's service with the
 * group's code.
 */
import { Component, Input, inject } from '@angular/core';
import { Fields } from '../../shared/form/form.component';
import { LineFormComponent } from '../../shared/lines/line-form.component';
import { LinePage } from '../../shared/lines/line-page';
import { rights } from '../rights';
import { IndicatorGroup, IndicatorGroupDetail, IndicatorGroupService, isDecided } from './indicator-group.service';

interface Sections {
  lines: IndicatorGroupDetail[];
  group: IndicatorGroup;
}

/** One indicator of a group. */
@Component({
  selector: 'app-indicator-group-details',
  imports: [LineFormComponent],
  template: `<app-line-form title="详情" [page]="this" />`,
})
export default class IndicatorGroupDetailsPage extends LinePage<IndicatorGroupDetail, Sections> {
  private groups = inject(IndicatorGroupService);
  protected override right = rights.indicatorGroups;
  /** The group's code, and the line to change; without one a new line is written. */
  @Input() id = '';
  @Input() line?: string;
  key = 'id' as const;
  same = ['indicator_name'] as const;
  fields: Fields<IndicatorGroupDetail> = [{ key: 'indicator_name', label: '指标组名', required: true }];

  /**
   * The line itself plays no part: whether it can be changed depends on the group it belongs to.
   */
  protected isLocked(_line: IndicatorGroupDetail, { group }: Sections): boolean {
    return isDecided(group);
  }
  /**
   * Without `line` the form starts from an empty detail; otherwise it works on a copy taken from
   * the details just read.
   */
  protected async load() {
    const { item: group, details: lines } = (await this.groups.read(this.id)).data;
    return { item: this.line ? this.copyOf(lines, this.line) : new IndicatorGroupDetail(), lines, group };
  }
  protected add(line: IndicatorGroupDetail) {
    return this.groups.addLine(this.id, line);
  }
  protected update(line: IndicatorGroupDetail) {
    return this.groups.updateLine(this.id, line);
  }
}

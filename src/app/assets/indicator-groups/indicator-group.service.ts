import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Attachment } from '../../services/attachment';
import { CallOptions, url } from '../../services/api';
import { Resource } from '../../services/resource';

/** The customer for whom these records were made. */
const CUSTOMER = 21247;

/** A named set of indicators, and who looks after them. */
export class IndicatorGroup {
  id: Id | null = null;
  code = '';
  name = '';
  /** 0 created, 5 submitted, 6 approved, 9 cancelled */
  status: Id = 0;
  responsible_id: Id | null = null;
  responsible = '';
  assign_date: string | null = null;
  schedule_time: string | null = null;
  /** "Y" or "N" */
  is_important: string | null = null;
  added_by = '';
  added_time = '';
  updated_by = '';
  updated_time = '';
  validated_by = '';
  validated_time = '';
}
export class IndicatorGroupDetail {
  id: Id | null = null;
  indicator_id: Id | null = null;
  indicator_name: string | null = null;
}

@Injectable({ providedIn: 'root' })
export class IndicatorGroupService extends Resource<
  IndicatorGroup,
  Pick<IndicatorGroup, 'code' | 'name' | 'status'>,
  { details: IndicatorGroupDetail[]; attachments: Attachment[] }
> {
  protected path = url`customized_${CUSTOMER}/${CUSTOMER}_indicator_group`;
  protected override recordLists = ['details', 'attachments'];
  protected override list: CallOptions = { omit: 'null' };

  /** Without the line's id in the address: the server takes it from the line alone. */
  override updateLine(code: Id, line: IndicatorGroupDetail) {
    return super.updateLine(code, line);
  }
  validItem(code: string) {
    return this.api.post(url`customized_${CUSTOMER}/${CUSTOMER}_indicator_group_valid/${code}`);
  }
}

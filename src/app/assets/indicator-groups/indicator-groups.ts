/*
 * Describes indicator groups to the shared record pages: their fields, attachments and lines, the
 * right they need and the status that locks them. The pages call the functions given here with a
 * record and build forms and rows from the answers. The indicators are edited as lines of the
 * group, with a small form of their own.
 */
import { inject } from '@angular/core';
import type { Field } from '../../shared/form/field';
import { Pickers } from '../../shared/pickers/pickers';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';
import { IndicatorGroup, IndicatorGroupDetail, IndicatorGroupService } from './indicator-group.service';

/** From this status on nothing can be changed. */
const APPROVED = 6;

/**
 * Added as a second card for saved groups only; a group whose `id` is still null has nothing to
 * show in it.
 */
const audit: Field<IndicatorGroup>[] = [
  { key: 'added_by', label: '创建人 · CREATOR', readonly: true },
  { key: 'added_time', label: '创建时间 · CREATION_TIME', readonly: true },
  { key: 'updated_by', label: '更新人 · UPDATER', readonly: true },
  { key: 'updated_time', label: '更新时间 · LAST_UPDATE_TIME', readonly: true },
];

/** Who looks after some indicators, until when, and what they measure. */
export const indicatorGroups: RecordKind<IndicatorGroup> = {
  title: 'MENU.INDICATOR_GROUP',
  titleWithCode: true,
  page: '/assets/indicator-group',
  list: '/assets/indicator-group',
  form: '/assets/indicator-group/create',
  inPlace: true,
  right: rights.indicatorGroups,
  // `Number` makes "6" and 6 count alike. A submitted group, 5, stays open, while approved, 6, and
  // cancelled, 9, are both locked.
  isLocked: ({ status }) => Number(status) >= APPROVED,
  service: IndicatorGroupService,
  blank: () => new IndicatorGroup(),
  // Must run in an injection context because of `inject`. `employee` is taken out of `Pickers` and
  // called by itself, so it must work without `this`. The first card is a fixed list of fields,
  // the second a function that depends on the record.
  cards: () => {
    const { employee } = inject(Pickers);
    return [
      [
        { key: 'name', label: '指标组名 · INDICATOR_GROUP', required: true },
        { key: 'responsible', id: 'responsible_id', label: '负责人 · RESPONSIBLE', required: true, pick: () => employee() },
        { key: 'assign_date', label: '指派日期 · ASSIGNED_ON', kind: 'date', required: true },
        { key: 'schedule_time', label: '安排时间 · SCHEDULE_TIME', kind: 'date-time', required: true },
        {
          key: 'is_important',
          label: '是否重要 · IMPORTANT',
          kind: 'select',
          required: true,
          options: [
            { id: 'Y', label: 'Y.是 · YES' },
            { id: 'N', label: 'N.否 · NO' },
          ],
        },
        { key: 'status', label: 'ASSET_P.STATUS', badge: 'assets', readonly: true },
      ],
      ({ id }) => (id === null ? [] : audit),
    ];
  },
  related: [
    { files: 'indicator-group', id: 'id' },
    {
      title: 'DETAILS_INFO',
      rows: 'details',
      text: ({ indicator_name }) => indicator_name,
      line: {
        title: '详情 · DETAILS',
        key: 'id',
        // Makes a new object on each call, so two new lines don't share their values.
        blank: () => new IndicatorGroupDetail(),
        fields: () => [{ key: 'indicator_name', label: '指标组名 · INDICATOR_GROUP', required: true }],
      },
    },
  ],
  canCancel: true,
  toast: 'DIALOG.SUCCESSFULLY_SAVED',
  opens: 'page',
};

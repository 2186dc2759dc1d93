/*
 * Describes calibrations as data: the cards of fields, the lists that belong to a record and the
 * steps that close it. The functions in it take their services with inject, so whoever calls them
 * must do so in an injection context. The status runs through it all: it limits the choices in the
 * status field, decides with the result whether archiving is enabled, and hides both steps once
 * the record is closed.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { words } from '../../core/labels';
import { TranslationService } from '../../core/translation.service';
import { StatusCatalog } from '../../services/records/status';
import type { Field } from '../../shared/form/field';
import { Pickers } from '../../shared/pickers/pickers';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';
import { CService, Calibration, CalibrationResult, CalibrationStatus, isClosed } from './calibration.service';

/**
 * Indexed by the number of the result, so the order must match CalibrationResult.
 */
const results = ['NOT_DEFINED', 'CALIBRATION_P.QUALIFIED', 'CALIBRATION_P.UNQUALIFIED'];
/**
 * Status 2 with result 2 passes, as an instrument found unqualified can be archived too. A result
 * of null becomes 0 and does not pass.
 */
const hasResult = ({ calibration_status, calibration_result }: Calibration): boolean =>
  Number(calibration_status) === CalibrationStatus.back && Number(calibration_result) > CalibrationResult.notDefined;

/** When instruments left and came back, what was measured, and whether they may be trusted. The server makes them. */
export const calibrations: RecordKind<Calibration> = {
  title: 'CALIBRATIONS',
  titleWithCode: true,
  page: '/assets/calibrations',
  inPlace: true,
  right: rights.calibrations,
  isLocked: isClosed,
  service: CService,
  // Everything injected is fetched here, before the card functions are returned: those run later,
  // with a calibration, and need no injection context themselves.
  cards: () => {
    const { supplier } = inject(Pickers);
    const translate = inject(TranslationService);
    const own = freeFields('asset_calibration');
    // The codes of the catalogue arrive as texts and leave as numbers: '1' gives the id 1 and a
    // label that starts with "1. ".
    const option = (code: string | number, name: string) => ({ id: Number(code), label: `${code}. ${translate.instant(name)}` });
    return [
      ({ asset_code, asset_name, calibration_status }) => [
        { key: 'asset_code', label: 'ASSET', text: words(asset_code, asset_name), readonly: true },
        { key: 'calibration_instrument_number', label: 'CALIBRATION_P.INSTRUMENT_NUMBER', readonly: true },
        {
          key: 'calibration_status',
          label: 'STATUS',
          kind: 'select',
          options: Object.entries(StatusCatalog['calibration'])
            .filter(([status]) => Number(status) < CalibrationStatus.archived || status === String(calibration_status)) // closed by a step, not by a choice
            .map(([status, { name }]) => option(status, name)),
        },
        { key: 'calibration_result', label: 'RESULT', kind: 'select', options: results.map((name, result) => option(result, name)) },
        { key: 'calibration_certificate_number', label: 'CALIBRATION_P.CERTIFICATE_NUMBER' },
        { key: 'supplier', id: 'calibration_supplier_id', label: 'CALIBRATION_P.COMPANY', pick: supplier },
        { key: 'calibration_remarks', label: 'REMARK' },
        { key: 'calibration_planned_date', label: 'CALIBRATION_P.PLANNED_DATE', kind: 'date' },
        { key: 'calibration_sent_date', label: 'CALIBRATION_P.SENT_DATE', kind: 'date' },
        { key: 'calibration_returned_date', label: 'CALIBRATION_P.RETURNED_DATE', kind: 'date' },
        { key: 'calibration_certificate_date', label: 'CALIBRATION_P.CERTIFICATE_DATE', kind: 'date' },
      ],
      own.map((field): Field<any> => ({ ...field, readonly: true })),
    ];
  },
  related: [
    {
      title: 'DETAILS',
      rows: 'details',
      // Injects each time it is called, so it too needs an injection context.
      text: ({ record_value_applied }) =>
        `${inject(TranslationService).instant('CALIBRATION_P.VALUE_APPLIED')}: ${record_value_applied ?? ''}`,
      // The first note pairs a label with its value, the second is finished text. Limits of 1 and
      // 5 read "[ 1 - 5 ]"; a missing one leaves a gap instead of the word null.
      notes: ({ record_value_read, record_range_min, record_range_max }) => [
        ['CALIBRATION_P.VALUE_READ', record_value_read],
        `[ ${record_range_min ?? ''} - ${record_range_max ?? ''} ]`,
      ],
      // The parameters bear the names of the detail page's inputs. Without the right to write, or
      // on a record that cannot be written, a point gets no link.
      link: ({ record_id }, { item, canWrite }) => {
        const queryParams = { calibration_id: item.calibration_id, record_id };
        return canWrite ? inject(Router).createUrlTree(['/assets/calibrations-detail'], { queryParams }) : undefined;
      },
      savedFirst: true,
      line: { key: 'record_id' },
    },
    { files: 'calibration', id: 'calibration_id', about: 'asset_code' },
  ],
  // The service is injected while the steps are built, because the calls run later, on a click,
  // when inject would throw.
  steps: (calibration) => {
    const service = inject(CService);
    // Gives back a function and sends nothing itself: close(8) is the call that will patch the
    // status to 8 once the step is taken.
    const close = (status: number) => () => service.patchStatus(calibration.calibration_id, status);
    // Shared by both steps, so that they appear, ask and report alike.
    const step = { shown: !isClosed(calibration), confirm: 'DIALOG.ARE_YOU_SURE', toast: 'DIALOG.SUCCESSFULLY_UPDATED' };
    return [
      { label: 'CANCEL_RECORD', color: 'danger', call: close(CalibrationStatus.cancelled), ...step },
      {
        label: 'CALIBRATION_P.ARCHIVE',
        color: 'warning',
        disabled: !hasResult(calibration),
        call: close(CalibrationStatus.archived),
        ...step,
      },
    ];
  },
  canCancel: true,
};

/*
 * Describes certificates and asset tests as data, so that shared pages can show, edit and renew
 * either. renewable() takes what differs between the two and adds what they have in common: the
 * list of renewals with its links, the files and the messages. Field names are put together from
 * the prefix, so the prefix, the blank records and the names in the server's replies have to
 * agree. The functions that call inject() run later than the definitions and need an injection
 * context at that time.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { Id } from '../../core/id';
import { TranslationService } from '../../core/translation.service';
import type { AttachmentOwnerKind } from '../../services/attachment';
import type { Field } from '../../shared/form/field';
import { Pickers } from '../../shared/pickers/pickers';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';
import { CertificateService, TestService } from './renewable.service';

/** What a person may do. */
class Certificate {
  /**
   * A blank record has no id yet, which null stands for.
   */
  certificate_id: Id | null = null;
  certificate_renewal_id: Id | null = null;
  certificate_number: string | null = null;
  certificate_name = '';
  /**
   * Belongs with employee below: the form shows that text, while the id of the picked person is
   * kept here. The type has such a pair as well.
   */
  certificate_employee_id: Id | null = null;
  certificate_type_id: Id | null = null;
  certificate_type = '';
  certificate_creation_time = '';
  certificate_creator = '';
  certificate_last_update_time = '';
  certificate_updater = '';
  employee = '';
}

/** What an asset is tested for. */
class AssetTest {
  /**
   * While it is null the cards below hide the id, both times, the creator and the updater, as a
   * new test has none of them.
   */
  test_id: Id | null = null;
  test_name = '';
  test_number: string | null = null;
  /**
   * The id behind the text in asset; the form's field names both, so a pick has to supply an id
   * and a label.
   */
  test_asset_id: Id | null = null;
  test_type_id: Id | null = null;
  test_type = '';
  test_creation_time = '';
  test_creator = '';
  test_last_update_time = '';
  test_updater = '';
  asset = '';
}

/** One issue of a certificate or test; its fields are named after its kind. */
export type Renewal = Record<string, any>;

/** What the renewals of a kind differ in. */
interface Renewals {
  /** The names of all fields begin with it. */
  prefix: 'certificate' | 'test';
  /**
   * A translation key; the page of a single renewal has it as its heading.
   */
  renewalTitle: string;
  /** The name of their list in the server's reply. */
  renewals: 'details' | 'renewals';
  /**
   * The sort of input for the remarks: 'area' for certificates, 'text' for tests.
   */
  remarks: Field<Renewal>['kind'];
  /** The kind of record under which the customer has defined his own fields. */
  freeFields: string;
}
/**
 * The renewal page reads its names and settings from the second half, and its right and service
 * from the first.
 */
export type RenewableKind = RecordKind & Renewals;

/** Certificates and asset tests are kept in the same way. */
function renewable<T extends object>(
  kind: Pick<RecordKind<T>, 'title' | 'page' | 'right' | 'service' | 'blank' | 'cards'> & Renewals & { files: AttachmentOwnerKind },
): RenewableKind {
  const { page, prefix } = kind;
  // For the prefix 'test' these are 'test_id' and 'test_renewal_id'. They name the fields of a row
  // and the query parameters alike.
  const [recordId, renewalId] = [`${prefix}_id`, `${prefix}_renewal_id`];
  return {
    ...kind,
    inPlace: true,
    related: [
      {
        title: 'CERTIFICATE_P.RENEWALS',
        rows: kind.renewals,
        // A renewal without an issue date shows the label with nothing after it, instead of the
        // word null or undefined.
        text: (renewal: Renewal) =>
          `${inject(TranslationService).instant('CERTIFICATE_P.ISSUE_DATE')} ：${renewal[`${prefix}_renewal_issue_date`] ?? ''}`,
        // A test with id 12 and its renewal 3 give the parameters test_id=12 and test_renewal_id=3
        // on the page's path with '-detail' added. The renewal page has inputs of exactly these
        // names, so a change here needs one there.
        link: (renewal: Renewal, { id }) =>
          inject(Router).createUrlTree([`${page}-detail`], { queryParams: { [recordId]: id, [renewalId]: renewal[renewalId] } }),
        folds: true,
        savedFirst: true,
        line: { key: renewalId },
      },
      { files: kind.files, id: recordId },
    ],
    canCancel: true,
    added: ['DIALOG.SUCCESS', 'DIALOG.SUCCESSFULLY_SAVED'],
  };
}

/**
 * The server calls the renewals of a certificate 'details', and the fields that the customer has
 * defined are looked up under 'certificate_renewal'.
 */
export const certificates = renewable<Certificate>({
  title: 'CERTIFICATES',
  page: '/risks/certificate',
  right: rights.certificates,
  service: CertificateService,
  // Makes a new object for each record; a shared one would carry what was typed into the next.
  blank: () => new Certificate(),
  cards: () => {
    // Fetched when the cards are asked for, since there is no injection context while this module
    // loads.
    const { certificateType, employee } = inject(Pickers);
    return [
      [
        { key: 'certificate_id', label: 'ID', readonly: true },
        { key: 'certificate_number', label: 'CERTIFICATE_P.NUMBER', required: true },
        { key: 'certificate_name', label: 'NAME' },
        { key: 'employee', id: 'certificate_employee_id', label: 'EMPLOYEES', required: 'marked', pick: () => employee() },
        { key: 'certificate_type', id: 'certificate_type_id', label: 'TYPE', pick: certificateType },
        { key: 'certificate_creation_time', label: 'CREATION_TIME', readonly: true },
        { key: 'certificate_creator', label: 'CREATOR', readonly: true },
        { key: 'certificate_last_update_time', label: 'LAST_UPDATE_TIME', readonly: true },
        { key: 'certificate_updater', label: 'UPDATER', readonly: true },
      ],
    ];
  },
  files: 'certificates',
  prefix: 'certificate',
  renewalTitle: 'CERTIFICATE_P.RENEWALS',
  renewals: 'details',
  remarks: 'area',
  freeFields: 'certificate_renewal',
});

/**
 * Unlike certificates, tests have their renewals under the name 'renewals' and their remarks in an
 * input of the kind 'text'.
 */
export const tests = renewable<AssetTest>({
  title: 'MENU.TESTS',
  page: '/risks/tests',
  right: rights.tests,
  service: TestService,
  blank: () => new AssetTest(),
  cards: () => {
    const { asset, testType } = inject(Pickers);
    // Puts the asset's code and name into one label: code 'A1' and name 'Pump' give 'A1Pump', and
    // without a name 'A1' is left. If nothing was picked, the empty result is passed on and no
    // label is made.
    const pick = async () => {
      const picked = await asset();
      return picked && { id: picked.id, label: picked.code + (picked.name ?? '') };
    };
    // The card is a function of the record here, because what it hides depends on test_id.
    return [
      ({ test_id }) => [
        { key: 'test_id', label: 'TEST_P.ID', readonly: true, hidden: test_id === null },
        { key: 'test_number', label: 'TEST_P.TEST_NUMBER' },
        { key: 'test_name', label: 'TEST_P.TEST_NAME', required: true },
        { key: 'asset', id: 'test_asset_id', label: 'ASSET', required: 'marked', pick },
        { key: 'test_type', id: 'test_type_id', label: 'TYPE', pick: testType },
        { key: 'test_creation_time', label: 'CREATION_TIME', kind: 'date-time', readonly: true, hidden: test_id === null },
        { key: 'test_creator', label: 'CREATOR', readonly: true, hidden: test_id === null },
        { key: 'test_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time', readonly: true, hidden: test_id === null },
        { key: 'test_updater', label: 'UPDATER', readonly: true, hidden: test_id === null },
      ],
    ];
  },
  files: 'tests',
  prefix: 'test',
  renewalTitle: 'MENU.TESTS',
  renewals: 'renewals',
  remarks: 'text',
  freeFields: '',
});

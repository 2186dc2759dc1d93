import type { Type } from '@angular/core';
import { Id } from '../../core/id';
import type { Field, Fields } from '../../shared/form/form.component';
import type { Pickers } from '../../shared/pickers/pickers';
import { rights } from '../rights';
import { CertificateService, RenewableService, TestService } from './renewable.service';

/** What a person may do. */
class Certificate {
  certificate_id: Id | null = null;
  certificate_renewal_id: Id | null = null;
  certificate_number: string | null = null;
  certificate_name = '';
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
  test_id: Id | null = null;
  test_name = '';
  test_number: string | null = null;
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

/** Certificates and asset tests are kept in the same way. Here stands in what they differ. */
export interface RenewableKind<T extends object = any> {
  /** All fields begin with it. */
  prefix: 'certificate' | 'test';
  /** Its page below /risks; the list and the page of a renewal are called after it. */
  path: 'certificate' | 'tests';
  title: string;
  renewalTitle: string;
  right: number;
  service: Type<RenewableService>;
  /** Its files, as the server names them. */
  files: 'certificates' | 'tests';
  blank: Type<T>;
  fields: (pickers: Pickers) => Fields<T>;
  /** The renewals in the server's reply. */
  renewals: 'details' | 'renewals';
  remarks: Field<Renewal>['kind'];
  /** The customer's own fields of a renewal. */
  freeFields: string;
  /** What is sent of a new renewal. */
  sent: (renewal: Renewal) => object;
}

/** What is entered in a renewal. */
export const entries = ['issue_date', 'expiration_date', 'review_date', 'issuer', 'remarks'] as const;

export const certificates: RenewableKind<Certificate> = {
  prefix: 'certificate',
  path: 'certificate',
  title: 'CERTIFICATES',
  renewalTitle: 'CERTIFICATE_P.RENEWALS',
  right: rights.certificates,
  service: CertificateService,
  files: 'certificates',
  blank: Certificate,
  fields: ({ employee, certificateType }) => [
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
  renewals: 'details',
  remarks: 'area',
  freeFields: 'certificate_renewal',
  sent: (renewal) => ({
    ...Object.fromEntries(entries.map((entry) => [entry, renewal[`certificate_renewal_${entry}`]])),
    certificate_renewal_ff_1: '',
    certificate_renewal_ff_2: '',
    certificate_renewal_ff_3: '',
    ...Object.fromEntries(Object.entries(renewal).filter(([field]) => field.includes('_ff_'))),
  }),
};

export const tests: RenewableKind<AssetTest> = {
  prefix: 'test',
  path: 'tests',
  title: 'MENU.TESTS',
  renewalTitle: 'MENU.TESTS',
  right: rights.tests,
  service: TestService,
  files: 'tests',
  blank: AssetTest,
  fields:
    ({ asset, testType }) =>
    ({ test_id }) => [
      { key: 'test_id', label: 'TEST_P.ID', readonly: true, hidden: test_id === null },
      { key: 'test_number', label: 'TEST_P.TEST_NUMBER' },
      { key: 'test_name', label: 'TEST_P.TEST_NAME', required: true },
      {
        key: 'asset',
        id: 'test_asset_id',
        label: 'ASSET',
        required: 'marked',
        pick: async () => {
          const picked = await asset();
          return picked && { id: picked.id, label: picked.code + picked.name };
        },
      },
      { key: 'test_type', id: 'test_type_id', label: 'TYPE', pick: testType },
      { key: 'test_creation_time', label: 'CREATION_TIME', kind: 'date-time', readonly: true, hidden: test_id === null },
      { key: 'test_creator', label: 'CREATOR', readonly: true, hidden: test_id === null },
      { key: 'test_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time', readonly: true, hidden: test_id === null },
      { key: 'test_updater', label: 'UPDATER', readonly: true, hidden: test_id === null },
    ],
  renewals: 'renewals',
  remarks: 'text',
  freeFields: '',
  sent: (renewal) => renewal,
};

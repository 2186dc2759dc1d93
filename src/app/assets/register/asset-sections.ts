import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { AssetDetails } from '../../services/records/asset';

export interface SectionRow {
  /** What the text tells, where it doesn't speak for itself. */
  label?: string;
  text: string;
  time?: string;
  status?: Id;
  /** A tap leads there … */
  link?: Id[];
  /** … or opens this document. */
  document?: { code: string; ext: string };
}
interface Section {
  title: string;
  /** The title of the whole list, where it has another one. */
  single?: string;
  /** Shows also without rows. */
  always?: boolean;
  /** The table of its badges. */
  badge?: string;
  rows: (details: AssetDetails) => SectionRow[];
}

/** What belongs to an asset, by the names that addresses use. */
export const assetSections = {
  characteristics: {
    title: 'ASSET_P.CHARACTERISTICS',
    rows: ({ characteristic }) => characteristic.map(({ name, value, unit }) => ({ label: name, text: words(value, unit) })),
  },
  parameters: {
    title: 'PARAMETERS',
    single: 'PARAMETER',
    rows: ({ parameter }) =>
      parameter.map(({ parameter_code: code, parameter_name }) => ({
        text: words(code, parameter_name),
        link: ['/assets/parameter', code],
      })),
  },
  boms: {
    title: 'ASSET_P.BOM',
    rows: ({ bom }) => bom.map(({ sp_code, sp_name }) => ({ text: words(sp_code, sp_name), link: ['/stock/spare-part', sp_code] })),
  },
  documents: {
    title: 'DOCUMENTS',
    rows: ({ document }) =>
      document.map(({ document_code: code, document_name, document_extension: ext }) => ({
        text: words(code, document_name),
        document: { code, ext },
      })),
  },
  attachments: { title: 'ATTACHMENTS', rows: ({ attachment }) => attachment.map(({ name }) => ({ text: name })) },
  mps: {
    title: 'MAINTENANCE_PLANS',
    rows: ({ mp }) =>
      mp.map(({ mp_code, mp_name }) => ({ text: words(mp_code, mp_name), link: ['/engineering/maintenance-plans', mp_code] })),
  },
  mrs: {
    title: 'REQUESTS',
    always: true,
    badge: 'request',
    rows: ({ mr }) =>
      mr.map(({ mr_id, mr_name, mr_request_time: time, mr_status: status }) => ({
        text: words(mr_id, mr_name),
        time,
        status,
        link: [Number(status) === 9 ? '/request/request-view-cancelled' : '/request/request-view', mr_id],
      })),
  },
  wos: {
    title: 'WORK_ORDERS',
    single: 'WORK_ORDER',
    always: true,
    badge: 'wo',
    rows: ({ wo }) =>
      wo.map(({ wo_id, wo_name, wo_creation_time: time, wo_status: status }) => ({
        text: words(wo_id, wo_name),
        time,
        status,
        link: ['/maintenance/work-order-execute', wo_id],
      })),
  },
} satisfies Record<string, Section>;
export type SectionType = keyof typeof assetSections;
/** None for a name that no section has. */
export const sectionOf = (type: string): Section | undefined => (assetSections as Record<string, Section>)[type];

import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { AssetDetails } from '../../services/records/asset';

export interface SectionRow {
  /** What the text tells, where it doesn't speak for itself. */
  label?: string;
  text: string;
  time?: string;
  status?: Id;
  /** Where a tap leads. */
  link?: Id[];
  /** The document that a tap opens. */
  document?: { code: string; ext: string };
}
type Lists = Omit<AssetDetails, 'calibrations'>;
interface Section {
  /** What the server calls it. */
  list: keyof Lists;
  title: string;
  row: (row: any) => SectionRow;
  /** The title of the whole list, where it has another one. */
  single?: string;
  /** Shows also without rows. */
  always?: boolean;
  /** The table of its badges. */
  badge?: string;
}
const section = <List extends keyof Lists>(
  list: List,
  title: string,
  row: (row: Lists[List][number]) => SectionRow,
  more: Pick<Section, 'single' | 'always' | 'badge'> = {},
): Section => ({ list, title, row, ...more });

export const isDeclined = (status?: Id): boolean => Number(status) === 9;

/** What belongs to an asset, by the names that addresses use. */
export const assetSections = {
  characteristics: section('characteristic', 'ASSET_P.CHARACTERISTICS', ({ name, value, unit }) => ({
    label: name,
    text: words(value, unit),
  })),
  parameters: section(
    'parameter',
    'PARAMETERS',
    ({ parameter_code: code, parameter_name }) => ({ text: words(code, parameter_name), link: ['/assets/parameter', code] }),
    { single: 'PARAMETER' },
  ),
  boms: section('bom', 'ASSET_P.BOM', ({ sp_code, sp_name }) => ({ text: words(sp_code, sp_name), link: ['/stock/spare-part', sp_code] })),
  documents: section('document', 'DOCUMENTS', ({ document_code: code, document_name, document_extension: ext }) => ({
    text: words(code, document_name),
    document: { code, ext },
  })),
  attachments: section('attachment', 'ATTACHMENTS', ({ name }) => ({ text: name })),
  mps: section('mp', 'MAINTENANCE_PLANS', ({ mp_code, mp_name }) => ({
    text: words(mp_code, mp_name),
    link: ['/engineering/maintenance-plans', mp_code],
  })),
  mrs: section(
    'mr',
    'REQUESTS',
    ({ mr_id, mr_name, mr_request_time: time, mr_status: status }) => ({
      text: words(mr_id, mr_name),
      time,
      status,
      link: [isDeclined(status) ? '/request/request-view-cancelled' : '/request/request-view', mr_id],
    }),
    { always: true, badge: 'request' },
  ),
  wos: section(
    'wo',
    'WORK_ORDERS',
    ({ wo_id, wo_name, wo_creation_time: time, wo_status: status }) => ({
      text: words(wo_id, wo_name),
      time,
      status,
      link: ['/maintenance/work-order-execute', wo_id],
    }),
    { single: 'WORK_ORDER', always: true, badge: 'wo' },
  ),
};
export type SectionType = keyof typeof assetSections;
/** The section with this name. An address may name one that there isn't. */
export const sectionOf = (type: string): Section | undefined => (assetSections as Record<string, Section>)[type];

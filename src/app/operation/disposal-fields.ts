import { Field, isComplete } from '../shared/form/field';
import { LfConfigField, PageConfiguration, isOn } from '../shared/approved-documents/page-configuration';
import type { LfDisposalLine } from './disposal';

type LineField = Field<LfDisposalLine>;
/** The number of the tab on which the customer configures the fields of a line. */
const LINES = 22;

/** The fields of a disposal's lines, as the customer wants them; `asset` is what the row of the asset shows and does. */
export const lineFields = ({ fields }: PageConfiguration, asset: Partial<LineField> = {}): LineField[] =>
  fields
    .filter(({ tab_id, status }) => Number(tab_id) === LINES && isOn(status))
    .sort((a, b) => Number(a.field_order) - Number(b.field_order))
    .flatMap((configured) => {
      const { translation_key: label, required, readonly, tab_status = 1 } = configured;
      const control = configured.name === 'asset_id' ? ({ key: 'code', id: 'asset_id', ...asset } as const) : controlOf(configured);
      return control
        ? [{ ...control, label, named: true, readonly: isOn(readonly), required: isOn(required) && Number(tab_status) !== 0 }]
        : [];
    });

/** How a field is edited; nothing for types that the app doesn't know. */
function controlOf({ name, type }: LfConfigField): Pick<LineField, 'key' | 'kind' | 'options'> | undefined {
  if (type === 'number' || type === 'date') return { key: name, kind: type };
  if (type !== 'text') return undefined;
  const options = [
    { id: 'Y', label: '是 · YES' },
    { id: 'N', label: '否 · NO' },
  ];
  if (name === 'is_fixed_asset') return { key: name, kind: 'select', options };
  return { key: name.endsWith('_id') ? name.replace('_id', '') : name }; // shown is the text that the line holds beside the id
}

/** The required fields that some line lacks, by their labels. */
export function missingFields(layout: PageConfiguration, lines: LfDisposalLine[]): string[] {
  const missing = lineFields(layout).filter((field) => lines.some((line) => !isComplete([field], line)));
  return [...new Set(missing.map(({ label }) => label))];
}

import { Id } from '../core/id';
import { customUrl } from '../services/api';
import type { Field } from '../shared/form/field';
import type { LifeCycleDocument } from '../shared/approved-documents/document';
import type DocumentLinePage from '../shared/approved-documents/document-line.page';
import { DocumentLine, LifeCycleService } from '../shared/approved-documents/document.service';
import { holds } from '../shared/sending';

/** What the server tells of an asset in use. */
interface AssetData {
  pre_location_id: Id | null;
  pre_location: string;
  pre_status_id: Id | null;
  pre_status: string;
  asset_model: string;
}

/** Documents whose lines each name an asset in use. */
export abstract class OperationService<Doc extends LifeCycleDocument, Line extends DocumentLine> extends LifeCycleService<Doc, Line> {
  openAsset(asset_id: Id): Promise<{ data: AssetData }> {
    return this.api.get(customUrl`lf_change_asset`, { asset_id });
  }
}

/** The asset that a line names. Its own data come with it, and it can't be chosen for a second line. */
export const operatedAsset = (
  page: DocumentLinePage & { service: OperationService<any, any> },
  known: (keyof AssetData)[],
): Field<{ asset: string | null; asset_id: Id | null }> => ({
  key: 'asset',
  id: 'asset_id',
  label: '设备名称 · ASSET_P.NAME',
  required: 'marked',
  pick: async () => {
    const asset = await page.pickers.asset();
    if (!asset) return undefined;
    const others = page.sections.lines.filter(({ id }) => id !== page.item!.id);
    if (holds(others, 'asset_id', asset.id)) {
      await page.dialogCtrl.alert('DIALOG.ON_LIST_ALREADY');
      return undefined;
    }
    let brings: object | undefined;
    const read = async () => {
      const { data } = await page.service.openAsset(asset.id);
      brings = Object.fromEntries(known.map((field) => [field, data[field]]));
    };
    return (await page.dialogCtrl.run(read)) ? { id: asset.id, label: asset.name, brings } : undefined;
  },
});

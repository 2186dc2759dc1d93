/*
 * Describes the preliminary acceptance of one asset, a check list whose details are copied from
 * the asset register. Choosing an asset triggers a second request for its register data, and the
 * result overwrites every register field of the document at once. One class of empty values serves
 * both as the start of a new document and as the list of fields accepted from the register, so the
 * two cannot drift apart.
 */
import { Injectable } from '@angular/core';
import { Id } from '../core/id';
import { url } from '../services/api';
import { CheckListService } from '../shared/approved-documents/check-list.service';
import type { ConfiguredKind } from '../shared/approved-documents/configured-kind';
import { LifeCycleDocument } from '../shared/approved-documents/document';

/** What the asset register tells of the accepted asset. */
class RegisterData {
  /**
   * The initial values matter beyond a new document: readRegister goes through these names and
   * falls back to these values. A register field that isn't declared here is dropped from the
   * reply.
   */
  asset_id: Id | null = null;
  asset_model = '';
  asset_code = '';
  asset_name = '';
  product_code = '';
  product_date: string | null = null;
  project_id: Id | null = null;
  project = '';
  purchase = '';
  supplier = '';
  manufacturer = '';
  use_department = '';
  location = '';
  affiliated_legal_entity = '';
  internal_code = '';
  /**
   * The shared beginning of these ten names is the prefix given as freeFields in the kind below,
   * so both must change together.
   */
  preliminary_acc_ff_1 = '';
  preliminary_acc_ff_2 = '';
  preliminary_acc_ff_3 = '';
  preliminary_acc_ff_4 = '';
  preliminary_acc_ff_5 = '';
  preliminary_acc_ff_6 = '';
  preliminary_acc_ff_7 = '';
  preliminary_acc_ff_8 = '';
  preliminary_acc_ff_9 = '';
  preliminary_acc_ff_10 = '';
}
/**
 * The name is kept out of RegisterData on purpose of use: choosing an asset replaces the register
 * fields and leaves the name alone.
 */
type LfPreliminaryAcc = LifeCycleDocument & RegisterData & { name: string };

@Injectable({ providedIn: 'root' })
export class LfPreliminaryAccService extends CheckListService<LfPreliminaryAcc> {
  protected path = url`life_cycle/preliminary_acc`;
  readonly page_id = 110;
  readonly signature_id = 15;

  /**
   * Joins three sources into one object, since the document type is an intersection and has no
   * class of its own to construct.
   */
  blank() {
    return Object.assign(this.begun(new LifeCycleDocument()), new RegisterData(), { name: '' });
  }
  /** What the register knows of an asset. Fields that it doesn't know are empty, so that they replace those of another asset. */
  async readRegister(asset: Id): Promise<RegisterData> {
    const known: Partial<RegisterData> = (await this.api.get(url`life_cycle/preliminary_acc_register/${asset}`)).data.item;
    const fields = Object.entries(new RegisterData()) as [keyof RegisterData, unknown][];
    // Any falsy value gives way to the declared empty one: a missing product_date becomes null and
    // a missing supplier becomes an empty string, while a supplier that is present stays.
    return Object.fromEntries(fields.map(([field, empty]) => [field, known[field] || empty])) as unknown as RegisterData;
  }
}

export const preliminaryAcc: ConfiguredKind<LfPreliminaryAccService> = {
  title: 'MENU.PRELIMINARY_ACC',
  path: '/life_cycle/preliminary-acc',
  newPath: '/life_cycle/preliminary-acc',
  service: LfPreliminaryAccService,
  older: true,
  fields: (page) => [
    {
      key: 'asset_code',
      id: 'asset_id',
      text: `${page.item.asset_code ?? ''} ${page.item.asset_name ?? ''}`.trim(),
      pick: async () => {
        const picked = await page.pickers.operationAsset({ list_type: 'preliminary_acc' });
        let data: RegisterData | undefined;
        // The assertion on picked holds because read runs only after the check in the next line
        // has found a picked asset. The reply is kept in data, outside the function, as run() is
        // used just for its success.
        const read = async () => (data = await page.service.readRegister(picked!.item.id));
        // The order counts: without a picked asset the request is never started, and without data
        // nothing in the document changes.
        if (!picked || !(await page.dialogCtrl.run(read)) || !data) return undefined;
        const own = page.sections.freeFields.map(({ key }) => [key, '']); // fields that the register doesn't know must not keep another asset's values
        // The register data is spread last, so its values win over the blanks. A free field that
        // RegisterData also has gets the register's value; any other free field ends up empty.
        return { id: data.asset_id, label: data.asset_code, brings: { ...Object.fromEntries(own), ...data } };
      },
    },
    { key: 'asset_model' },
    { key: 'product_code' },
    { key: 'product_date' },
    { key: 'project' },
    { key: 'purchase' },
    { key: 'supplier' },
    { key: 'manufacturer' },
    { key: 'use_department' },
    { key: 'location' },
    { key: 'affiliated_legal_entity' },
    { key: 'internal_code' },
  ],
  freeFields: 'preliminary_acc_ff_',
};

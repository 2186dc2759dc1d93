/*
 * Describes the asset to the shared record pages: titles, routes, right, service and the fields of
 * its cards. Outside the form the cards come down to code and name; the form gets the full set,
 * which differs between a new and a stored asset, followed by the free fields.
 */
import { inject } from '@angular/core';
import { TranslationService } from '../../core/translation.service';
import { Asset } from '../../services/records/asset';
import { RegisterService } from '../../services/records/register.service';
import { assetFields } from '../../shared/assets/asset-fields';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { AssetSettings } from '../asset-settings';
import { rights } from '../rights';

/**
 * The position is the value stored: the first label gets the id "0" and reads "0. ...", the second
 * gets "1". Reordering them would change the meaning of stored assets.
 */
const natures = ['ASSET_P.PHYSICAL_ASSET', 'ASSET_P.FUNCTIONAL_LOCATION'];

/** An asset as the form has it. Its page shows far more, below its code and name. */
export const register: RecordKind<Asset> = {
  title: 'MENU.REGISTER',
  formTitle: 'ASSET_P.UPDATE_REGISTER',
  page: '/assets/register',
  right: rights.register,
  // Calls inject, so it has to run within an injection context, as does cards.
  mayAdd: () => inject(AssetSettings).mayCreate,
  service: RegisterService,
  blank: () => new Asset(),
  cards: (isForm) => {
    // Everything injected is fetched here, before the card functions are returned, because those
    // run later with an asset, when inject may no longer be allowed.
    const { codeIsTyped } = inject(AssetSettings);
    const translate = inject(TranslationService);
    const rows = assetFields();
    if (!isForm) return [(asset) => [rows(asset).code, rows(asset).name]];
    const options = natures.map((label, i) => ({ id: String(i), label: `${i}. ${translate.instant(label)}` }));
    return [
      (asset) => {
        const row = rows(asset);
        // A strict test for null, so the blank asset needs a null id to count as new. For a new
        // asset the nature can be chosen and the location set; afterwards the nature is hidden and
        // the location is read-only.
        const isNew = asset.asset_id === null;
        return [
          { ...row.code, required: codeIsTyped, unique: codeIsTyped ? row.code.unique : undefined },
          row.name,
          { key: 'asset_nature', label: 'ASSET_P.NATURE', kind: 'select', required: true, hidden: !isNew, options },
          { ...row.location, readonly: !isNew },
          row.category,
          row.class,
          row.type,
          row.status,
          row.function,
          row.criticality,
          row.responsible,
          row.costCentre,
          row.supplier,
          row.manufacturer,
          row.model,
          row.serialNumber,
          row.alternativeCode,
        ];
      },
      freeFields('asset_register', { required: 'marked' }),
    ];
  },
  picture: { of: 'asset', id: 'asset_id' },
  added: ['DIALOG.SUCCESSFUL', 'ASSET_P.SUCCESSFULLY_CREATED'],
  opens: 'form',
};

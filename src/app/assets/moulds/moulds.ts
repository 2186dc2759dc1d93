import { Asset } from '../../services/records/asset';
import { MouldService } from '../../services/records/mould.service';
import { assetFields } from '../../shared/assets/asset-fields';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

export const moulds: RecordKind<Asset> = {
  title: 'MENU.MOULDS',
  titleWithCode: true,
  formTitle: 'MENU.MOULDS',
  page: '/assets/moulds',
  right: rights.moulds,
  service: MouldService,
  blank: () => new Asset({ asset_nature: 7 }),
  cards: (isForm) => {
    const rows = assetFields();
    const own = freeFields('moulds', { required: 'marked' });
    const identity = (mould: Asset) => {
      const { code, name } = rows(mould);
      return [
        { ...code, placeholder: 'OPTIONAL' },
        { ...name, label: 'NAME' },
      ];
    };
    if (!isForm) return [identity]; // its page shows the others below its use
    return [
      (mould) => {
        const { status, location, costCentre, supplier, manufacturer, model, serialNumber, alternativeCode } = rows(mould);
        return [...identity(mould), status, location, costCentre, supplier, manufacturer, model, serialNumber, alternativeCode];
      },
      own,
    ];
  },
  picture: { of: 'asset', id: 'asset_id' },
  added: ['DIALOG.SUCCESSFUL', 'ASSET_P.SUCCESSFULLY_CREATED'],
  opens: 'form',
};

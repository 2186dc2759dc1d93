import type { Factory } from '../factory';
import { flat, label, pick, Row } from '../rows';
import type { Area, Call } from '../store';
import { filesOf } from './files';
import { sparePartView } from './views';

/** Spare parts and where they lie. */
export default (factory: Factory): Area => {
  const { articles, assets, codes, spareParts, stocks, workOrders } = factory;
  /** In the store that was asked for, or in all. */
  const quantity = ({ sp_id }: Row, { query }: Call): number => {
    const part = pick(spareParts, 'sp_id', sp_id);
    return Number(query.stock_id) ? (pick(part.stocks, 'location_id', query.stock_id).stock_quantity ?? 0) : part.sp_current_quantity;
  };
  return {
    entries: [
      {
        path: 'stock/spare_parts',
        key: 'sp_code',
        id: 'sp_id',
        rows: spareParts,
        view: (part) => flat(sparePartView(factory, part)),
        row: (part, call) => ({
          id: part.sp_id,
          code: part.sp_code,
          sp_code: part.sp_code,
          name: part.sp_name,
          label: label(part, 'sp_'),
          sp_specification: part.sp_specification,
          bin: part.sp_storage_bin,
          unit: part.sp_unit,
          qty: quantity(part, call),
          sp_current_quantity: quantity(part, call),
          sp_unit_price: part.sp_unit_price,
          base64: part.base64,
          has_pic: part.base64 ? 1 : 0,
        }),
        filter: {
          qty_over_0: (part, value, call) => value !== '1' || quantity(part, call) > 0,
          stock_id: (part, value) => value === '0' || part.stocks.some((stock: Row) => String(stock.location_id) === value),
          not_in_wo_id: (part, value) => !pick(workOrders, 'wo_id', value).sp?.some((line: Row) => line.sp_id === part.sp_id),
          // the bill of materials of an asset
          asset_code: (part, value) => (part.sp_id + pick(assets, 'asset_code', value).asset_id) % 9 === 0,
        },
        sections: (part) => ({
          stocks: part.stocks,
          // they are sent under its code
          attachments: [part.sp_id, part.sp_code].flatMap((owner) => filesOf(factory, 'spare_parts', owner)),
          transactions: part.transactions ?? [],
        }),
        create: ({ sp_location_id }) => ({
          sp_current_quantity: 0,
          stocks: [
            {
              location_id: Number(sp_location_id),
              location_code: pick(stocks, 'id', sp_location_id).code,
              location_name: pick(stocks, 'id', sp_location_id).name,
              stock_quantity: 0,
            },
          ],
        }),
      },
      {
        path: 'stock/articles',
        key: 'article_code',
        id: 'article_id',
        rows: articles,
        view: (article) => ({
          ...article,
          article_category: label(pick(codes.spCategories, 'id', article.article_category_id)),
          article_class: label(pick(codes.spClasses, 'id', article.article_class_id)),
        }),
        row: (article) => {
          const part = pick(spareParts, 'sp_id', article.sp_id);
          return {
            code: article.article_code,
            label: label(article, 'article_'),
            has_pic: part.base64 ? 1 : 0,
            path: part.base64 ? `/orbek/api/v1/stock/spare_parts/${part.sp_id}/picture` : '',
          };
        },
        sections: ({ sp_id }) => {
          const { sp_code, stocks: held = [] } = pick(spareParts, 'sp_id', sp_id);
          return {
            multi_stock: held.map((stock: Row) => ({
              sp_code,
              location_code: stock.location_code,
              location_name: stock.location_name,
              sp_storage_bin: stock.stock_bin,
              sp_current_quantity: stock.stock_quantity,
            })),
          };
        },
      },
    ],
    special: {
      'GET stock/list': () => ({
        data: { items: stocks.map(({ id, code, name }) => ({ location_id: id, location_code: code, location_name: name })) },
      }),
    },
  };
};

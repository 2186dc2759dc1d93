/** Each depends on the one before: a class of another category would fit nothing. */
export const assetClass = ['asset_category_id', 'category', 'asset_class_id', 'class', 'asset_type_id', 'type'];

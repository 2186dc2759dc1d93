import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { CallOptions, url } from '../../services/api';
import { Resource } from '../../services/resource';
import { Catalogue } from './catalogue';
import { rights } from '../rights';

/** A spare part that several stores hold, each under a code of its own. */
class Article {
  [freeField: `article_ff_${number}`]: string;
  article_id: Id | null = null;
  article_code = '';
  article_name = '';
  article_unit_price = '';
  article_specification = '';
  article_unit = '';
  article_current_quantity = '';
  article_minimum_quantity = '';
  article_maximum_quantity = '';
  article_order_quantity = '';
  article_lead_time = '';
  article_storage_bin = '';
  article_category_id: Id | null = null;
  article_class_id: Id | null = null;
  article_classification_id: Id | null = null;
  article_category = '';
  article_class = '';
  article_classification = '';
  article_location_id: Id | null = null;
  article_status = '';
  article_description = '';
  article_has_picture = '';
  article_picture_version = '';
  article_picture_uploaded_by = '';
  article_picture_upload_time = '';
  article_creation_time = '';
  article_creator = '';
  article_last_update_time = '';
  article_updater = '';
  base64 = '';

  constructor() {
    for (let i = 1; i <= 10; i++) this[`article_ff_${i}`] = '';
  }
}
interface ArticleTile {
  code: string;
  label: string;
  has_pic: number;
  path: string;
}
/** The spare part in one store. */
interface ArticleStock {
  sp_code: string;
  location_code: string;
  location_name: string;
  sp_storage_bin: string;
  sp_current_quantity: Id;
}

@Injectable({ providedIn: 'root' })
class AtService extends Resource<Article, ArticleTile> {
  protected path = url`stock/articles`;
  protected override list: CallOptions = { cache: 60 };
}

export const articles: Catalogue<Article, ArticleTile, ArticleStock> = {
  title: 'MENU.CATALOGUE_ARTICLES',
  formTitle: 'SPARE_PART',
  path: 'article',
  right: rights.articles,
  service: AtService,
  blank: Article,
  code: 'article_code',
  data_type: 'select',
  row: ({ code, label, has_pic, path }) => ({ code, text: label, path: has_pic === 1 ? path : undefined }),
  fields: ({ article_id }) => [
    { key: 'article_code', label: 'SP_P.CODE', placeholder: 'OPTIONAL', unique: 'article_code', readonly: article_id !== null },
    { key: 'article_name', label: 'SP_P.NAME', required: true },
    { key: 'article_specification', label: 'SP_P.SPECIFICATIONS' },
    { key: 'article_unit', label: 'UNIT' },
  ],
  more: [
    { key: 'article_category', label: 'CATEGORY' },
    { key: 'article_class', label: 'CLASS' },
    { key: 'article_classification', label: 'CLASSIFICATION' },
    { key: 'article_description', label: 'DESCRIPTION', kind: 'html' },
  ],
  freeFields: 'sp_article',
  parts: {
    title: 'LIST_OF_ARTICLES',
    rows: 'multi_stock',
    text: ({ sp_code }) => sp_code,
    values: ({ location_code, location_name, sp_storage_bin, sp_current_quantity }) => [
      { label: 'LOCATION', text: words(location_code, location_name) },
      { label: 'STORAGE_BIN', text: sp_storage_bin },
      { label: 'SP_P.CURRENT_QUANTITY', text: sp_current_quantity },
    ],
    link: ({ sp_code }) => ['/stock/spare-part', sp_code],
  },
  opensNew: true,
};

/*
 * Describes spare part articles to the shared record pages: the empty record, the service that
 * talks to the server, and the fields and related rows to show. The record kind at the end ties
 * these together; its cards are built once for reading and once for the form, depending on isForm.
 * An article has both an id and a code, and it is the code that updates are addressed with.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { CallOptions, url } from '../../services/api';
import { Resource } from '../../services/resource';
import { freeFields } from '../../shared/form/free-fields';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

/** A spare part that several stores hold, each under a code of its own. */
class Article {
  /**
   * Lets the numbered free fields be read and written by a computed name while the compiler still
   * checks that they hold strings.
   */
  [freeField: `article_ff_${number}`]: string;
  /**
   * Null marks an article that isn't stored yet. The form relies on this: the code can be typed
   * while the id is null and is readonly afterwards.
   */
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
    // Creates article_ff_1 to article_ff_10 as empty strings, so that a new article has these keys
    // from the start.
    for (let i = 1; i <= 10; i++) this[`article_ff_${i}`] = '';
  }
}
@Injectable({ providedIn: 'root' })
class AtService extends Resource<Article> {
  protected path = url`stock/articles`;
  protected override recordLists = ['multi_stock'];
  protected override list: CallOptions = { cache: 60 };

  /** Whether the reply names the new code isn't certain. */
  override async add(article: Article) {
    // The typed code is the fallback and the reply is spread over it, so a new_code from the
    // server wins. Typed 'A1' with a reply of 'A7' gives 'A7'; with no reply or no data in it,
    // 'A1' stays.
    const reply = await super.add(article);
    return { data: { new_code: article.article_code, ...reply?.data } };
  }
  /** Its page may have been opened by its id: notifications know no code. */
  override update(_: Id, article: Article) {
    // The first argument is ignored, so the article passed in must carry its article_code.
    return super.update(article.article_code, article);
  }
}

export const articles: RecordKind<Article> = {
  title: 'MENU.CATALOGUE_ARTICLES',
  formTitle: 'SPARE_PART',
  page: '/stock/article',
  right: rights.articles,
  service: AtService,
  blank: () => new Article(),
  // With isForm true, the category, class, classification and description are hidden and the free
  // fields lose their title. The inner function takes the record, because whether the code is
  // readonly depends on it.
  cards: (isForm) => [
    ({ article_id }) => [
      { key: 'article_code', label: 'SP_P.CODE', placeholder: 'OPTIONAL', unique: 'article_code', readonly: article_id !== null },
      { key: 'article_name', label: 'SP_P.NAME', required: true },
      { key: 'article_specification', label: 'SP_P.SPECIFICATIONS' },
      { key: 'article_unit', label: 'UNIT' },
      { key: 'article_category', label: 'CATEGORY', hidden: isForm },
      { key: 'article_class', label: 'CLASS', hidden: isForm },
      { key: 'article_classification', label: 'CLASSIFICATION', hidden: isForm },
      { key: 'article_description', label: 'DESCRIPTION', kind: 'html', hidden: isForm },
    ],
    { title: isForm ? '' : 'MENU.FREEFIELD/FREE_TABLE', fields: freeFields('sp_article', { areOpen: true, others: 'text' }) },
  ],
  related: [
    {
      title: 'LIST_OF_ARTICLES',
      rows: 'multi_stock',
      text: ({ sp_code }) => sp_code,
      notes: ({ location_code, location_name, sp_storage_bin, sp_current_quantity }) => [
        ['LOCATION', words(location_code, location_name)],
        ['STORAGE_BIN', sp_storage_bin],
        ['SP_P.CURRENT_QUANTITY', sp_current_quantity],
      ],
      // Leads to the spare part by the store's own code, not by the article's.
      link: ({ sp_code }) => ['/stock/spare-part', sp_code],
      folds: true,
    },
  ],
  toast: 'DIALOG.SUCCESSFULLY_UPDATED',
  opens: 'page',
};

/*
 * Offers the pickers that classify a spare part, from category over class to type. Each loads its
 * code list through TagService and names the text that searchedHere searches. The narrower ones
 * take the choice above them as an argument, so a caller should ask in that order or pass an empty
 * value.
 */
import { Injectable, inject } from '@angular/core';
import { Id } from '../../core/id';
import { words } from '../../core/labels';
import { TagService } from '../../services/records/tag.service';
import type { PickedClass } from '../../shared/pickers/class-rows';
import { searchedHere } from '../../shared/pickers/picker.component';
import { Pickers } from '../../shared/pickers/pickers';

interface SparePartClass {
  id: Id;
  code: string;
  name: string;
  /** The text that is searched. */
  class: string;
  sp_category_id: Id;
  category: string;
}

/** Short code lists: the end of a longer one isn't told. */
const codeList = { size: Infinity, cut: 15 };

/** What classifies a spare part: a category, a class of it, and a type of that. */
@Injectable({ providedIn: 'root' })
export class SparePartPickers {
  private pickers = inject(Pickers);
  private tags = inject(TagService);

  category = () =>
    this.pickers.pick<{ sp_category_id: Id; category: string }>({
      title: 'TAGS_P.LIST_OF_CATEGORIES',
      ...codeList,
      browse: searchedHere(
        () => this.tags.broweSpCategories(),
        ({ category }) => category,
      ),
      text: ({ category }) => category,
      // The category text serves as the label, and its id is what the caller keeps.
      result: ({ sp_category_id: id, category: label }) => ({ id, label }),
    });
  /** Of one category, or all. */
  class = (category_code: string) =>
    this.pickers.pick<SparePartClass, PickedClass>({
      title: 'TAGS_P.LIST_OF_SPARE_PART_CLASSES',
      ...codeList,
      browse: searchedHere(
        () => this.tags.broweSpClasses({ category_code }),
        (row) => row.class,
      ),
      // What is shown is put together from code and name, while the search looks at the row's
      // class text, so the two can differ.
      text: ({ code, name }) => words(code, name),
      // The rest object still holds the category's columns. A chosen class thus brings its
      // category along, and the caller can fill in both at once.
      result: ({ id, code, name, ...row }) => ({ id, label: words(code, name), category: { id: row.sp_category_id, label: row.category } }),
    });
  /**
   * A null class_id is passed on as it is, for when no class has been chosen yet.
   */
  type = (class_id: Id | null) =>
    this.pickers.pick<{ id: Id; type: string }>({
      title: 'TYPE',
      ...codeList,
      browse: searchedHere(
        () => this.tags.broweSpTypes({ class_id }),
        ({ type }) => type,
      ),
      text: ({ type }) => type,
    });
}

import type ConfiguredPage from './configured.page';
import type { LifeCycleService } from './document.service';
import type { OpenedKind } from './document-kind';
import type { Unnamed } from './page-configuration';

/** One of the older kinds of document: which fields its page shows, and how, is the customer's choice. */
export interface ConfiguredKind<Service extends LifeCycleService = LifeCycleService> extends OpenedKind<Service> {
  /** The fields of the head; the customer decides which of them show, and how. */
  fields(page: ConfiguredPage & { service: Service }): Unnamed<any>[];
  /** A new document can be saved as it stands. */
  prefilled?: boolean;
  /** The names of the customer's own fields begin with this. */
  freeFields?: string;
  /** Lines with a page of their own. Without them its service is a `CheckListService`: there are points to check. */
  lines?: {
    text(line: any): string;
    /** Why the document can't be submitted yet. */
    missing(page: ConfiguredPage): string | false;
  };
}

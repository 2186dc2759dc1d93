/*
 * Lists technical documents and reads one release of a document; `read` needs both the code and
 * the release, since the address names the two.
 */
import { Injectable, inject } from '@angular/core';
import { Api, Query, url } from '../api';
import { ListReply } from '../resource';

/** Technical documents. */
@Injectable({ providedIn: 'root' })
export class DocumentsService {
  private api = inject(Api);

  browse(query: Query): Promise<ListReply> {
    return this.api.get(url`engineering/documents`, query, { cache: 60 });
  }
  read(code: string, release: number | string) {
    return this.api.get(url`engineering/documents/${code}/releases/${release}`);
  }
}

import { Refusal } from '../../core/failure';
import { Approver, PartsDocumentService, PartsLine } from '../../services/parts-document.service';

/** Requisitions and purchase orders: most of their steps carry the whole record. */
export abstract class PurchaseDocumentService<Doc extends object, Line extends PartsLine, Tile> extends PartsDocumentService<
  Doc,
  Line,
  Tile
> {
  override async submit(document: Doc, { id }: Approver) {
    return this.step(document, 'submit', await this.latest(document, { submit_to: id }));
  }
  /**
   * What a step sends: the document as the server has it now. The page may be older than a colleague's change, which would be
   * written back, or than his decision, which ends the step.
   */
  protected async latest(document: Doc, changes: Partial<Doc> | { submit_to: unknown } = {}): Promise<Doc> {
    const { code, status } = this.head(document);
    const { item } = await this.open(code);
    if (this.head(item).status !== status) throw new Refusal('DIALOG.LOOK_AGAIN');
    return { ...item, ...changes };
  }
}

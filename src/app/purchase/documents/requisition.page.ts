/*
 * Shows a requisition with its lines and files, and starts a new one, if wanted, from a work
 * order. The page itself only checks the right; which steps are offered is left to the logic
 * service, fed with the status, the number of stages and the user's workflows. Lines and files
 * stay reachable whatever the status.
 */
import { Component, Input, inject } from '@angular/core';
import type { Field } from '../../shared/form/field';
import { DocumentStatus } from '../../shared/parts-documents/document-status';
import { freeFields } from '../../shared/form/free-fields';
import { PartsDocumentPage, StepName } from '../../shared/parts-documents/parts-document-page';
import { PartsDocumentComponent } from '../../shared/parts-documents/parts-document.component';
import { workOrderField } from '../../shared/pickers/work-order-field';
import { rights } from '../rights';
import { PurchaseSettings } from '../purchase-settings';
import { RequisitionLogicService } from './requisition-logic.service';
import { Requisition, RequisitionLine, RequisitionService } from './requisition.service';

/** Somebody asks for spare parts to be bought; one or two people approve. */
@Component({
  selector: 'app-requisition',
  imports: [PartsDocumentComponent],
  template: `<app-parts-document heading="REQUISITION" linesTitle="PR_P.LIST" [page]="this" />`,
})
export default class RequisitionPage extends PartsDocumentPage<Requisition, RequisitionLine> {
  /**
   * Has to stand above `workflows`, whose initializer reads it.
   */
  private settings = inject(PurchaseSettings);
  private logic = inject(RequisitionLogicService);
  readonly service = inject(RequisitionService);
  readonly path = '/purchase/requisition';
  readonly files = 'requisitions';
  protected override right = rights.requisitions;
  protected readonly workflows = this.settings.workflows;
  /**
   * The header locks at the same status as the lines on their own page.
   */
  protected override readonly lockedFrom = DocumentStatus.submitted;
  protected override readonly otherwise = { preSubmit: { color: undefined }, submit: { color: undefined } };
  override freeFields = freeFields('pur_requisition');
  /** The work order from which a new one is written. */
  @Input() wo_id?: string;
  /**
   * Used only together with `wo_id`; a name on its own is ignored by `blank`.
   */
  @Input() wo_name?: string;

  /**
   * The work order is hidden, not left out, when the settings don't link work orders. Creation
   * time and status appear once the requisition is stored.
   */
  fields = (requisition: Requisition): Field<Requisition>[] => [
    { key: 'requisition_description', label: 'DESCRIPTION', required: true },
    { ...workOrderField(requisition, 'requisition_wo_id', this.pickers), hidden: !this.settings.linksWorkOrders },
    { key: 'location', id: 'requisition_location_id', label: 'LOCATION', required: true, pick: this.pickers.location },
    { key: 'requisition_creation_time', label: 'CREATION_TIME', kind: 'date-time', readonly: true, hidden: this.isNew },
    { key: 'requisition_status', label: 'STATUS', badge: 'stock', readonly: true, hidden: this.isNew },
  ];
  protected blank() {
    const { wo_id, wo_name = '' } = this;
    // With a work order given but no name, the name falls back to an empty string instead of
    // undefined.
    return new Requisition(wo_id ? { requisition_wo_id: wo_id, wo_name } : {});
  }
  protected get offered(): StepName[] {
    const { head, settings, userService, workflows } = this;
    // Without the right no step is offered, whatever the workflows say.
    if (!this.hasRight) return [];
    // The arguments go by position and are all numbers, so the compiler wouldn't notice a swap.
    // The `submit` workflow decides who validates, the `preSubmit` workflow who pre-validates.
    return this.logic.offered(
      head.status,
      settings.stages,
      userService.getWorkflow(workflows.submit),
      userService.getWorkflow(workflows.preSubmit),
    );
  }

  override needsFreeFields() {
    // Free fields never hold back the header of a requisition; its lines do check theirs before
    // saving.
    return false;
  }
  /** Lines can be opened at any time, also by those who may only read them. */
  override get opensLines() {
    return true;
  }
  /** Offers and drawings are added at any time, also by those who may only read the requisition. */
  override get showsFiles() {
    return true;
  }
  override get takesFiles() {
    return true;
  }
}

/*
 * Works out the steps from plain numbers, with no state of its own, so it can be tested without a
 * page. The small checks build on each other, and `offered` gathers them into one list.
 */
import { Injectable } from '@angular/core';
import { DocumentStatus } from '../../shared/parts-documents/document-status';
import type { StepName } from '../../shared/parts-documents/parts-document-page';

/**
 * Which steps a requisition offers: by its status, the customer's stages of approval (0 for one, 1 for two, others for none)
 * and the user's workflows, which count only when they are exactly 1.
 */
@Injectable({ providedIn: 'root' })
export class RequisitionLogicService {
  canPreSubmit(status: number, stages: number): boolean {
    return status < DocumentStatus.preValidated && stages === 1;
  }
  canPreValid(status: number, stages: number, preValidates: number): boolean {
    return this.canPreSubmit(status, stages) && preValidates === 1;
  }
  canSubmit(status: number, stages: number): boolean {
    // Needs no workflow: anyone who is shown the steps may submit, provided that the last stage
    // has been reached.
    return status < DocumentStatus.submitted && this.isInLastStage(status, stages);
  }
  canValid(status: number, stages: number, validates: number): boolean {
    return status < DocumentStatus.validated && validates === 1 && this.isInLastStage(status, stages);
  }
  /**
   * Whoever can approve at the current stage can also decline there, and nobody else.
   */
  canDecline(status: number, stages: number, validates: number, preValidates: number): boolean {
    return this.canValid(status, stages, validates) || this.canPreValid(status, stages, preValidates);
  }
  /**
   * With one stage this is always true. With two it becomes true at the pre-validated status,
   * which is exactly where `canPreSubmit` turns false, so the two submit steps never appear
   * together.
   */
  private isInLastStage(status: number, stages: number): boolean {
    return stages === 0 || (stages === 1 && status >= DocumentStatus.preValidated);
  }

  offered(status: number, stages: number, validates: number, preValidates: number): StepName[] {
    const steps: Record<StepName, boolean> = {
      decline: this.canDecline(status, stages, validates, preValidates),
      preSubmit: this.canPreSubmit(status, stages),
      preValid: this.canPreValid(status, stages, preValidates),
      submit: this.canSubmit(status, stages),
      valid: this.canValid(status, stages, validates),
    };
    // Keeps the order in which the keys are written above. Stages 0, status 0 and validates 1 give
    // decline, submit, valid.
    return (Object.keys(steps) as StepName[]).filter((step) => steps[step]);
  }
}

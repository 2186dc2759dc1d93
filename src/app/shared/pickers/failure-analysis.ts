import { Injectable, inject } from '@angular/core';
import { BasicService } from '../../core/basic.service';
import { DialogService } from '../../core/dialog.service';
import { Id } from '../../core/id';
import { AdminService } from '../../services/records/admin.service';
import { ListReply } from '../../services/resource';
import { isEmpty } from '../values';
import { FailureAnalysisComponent } from './failure-analysis.component';
import { PickedItem } from './picker.component';

/** A code list, grouped or not, as the basic data and the server give it. */
export interface FailureList {
  title: string;
  /** The list that is there at once. */
  known: any[];
  /** Asks the server with a search text. */
  ask?: (q: string) => Promise<ListReply>;
  /** The server is asked on opening too. */
  askFirst?: boolean;
  group?: { head: (group: any) => string; entries: (group: any) => any[] };
}

/** The customer's settings: whether the server is asked for the entries that fit the choice before. */
const settings = { modes: 16, mechanisms: 24, causes: 37, activities: 38 };

const codeAndName = (head: any, prefix: string) => (head?.[`${prefix}_code`] ? `${head[`${prefix}_code`]} ${head[`${prefix}_name`]}` : '');
const sub = (key: string) => ({ head: (group: any) => codeAndName(group[key], key), entries: (group: any) => group.sub ?? [] });

/** The chain of a failure's analysis: mode, mechanism, cause, solution. Each choice narrows the next. */
@Injectable({ providedIn: 'root' })
export class FailureAnalysisPickers {
  private admin = inject(AdminService);
  private basic = inject(BasicService);
  private dialogCtrl = inject(DialogService);

  failureMode(asset_id: Id | null) {
    const fromServer = this.basic.getConfig(settings.modes) === undefined || this.basic.getConfigInt(settings.modes) !== 0;
    return this.pick({
      title: 'WO_P.FAILURE_MODE',
      known: this.basic.basic_data.failure_modes,
      ask: (q) => this.admin.getFailureModes({ asset_id, grouped: 'velto', q }),
      askFirst: fromServer && !!asset_id,
      group: { head: (group) => codeAndName(group.category, 'asset_category'), entries: (group) => group.fm ?? [] },
    });
  }
  failureMechanism(failure_mode_id: Id | null) {
    return this.pick({
      title: 'WO_P.FAILURE_MECHANISM',
      known: this.basic.basic_data.failure_mechanisms,
      ...this.narrowed(settings.mechanisms, failure_mode_id, () => this.admin.getFailureMechanisms({ failure_mode_id })),
      group: sub('failure_mechanism'),
    });
  }
  failureCause(failure_mechanism_subdivision_id: Id | null) {
    return this.pick({
      title: 'WO_P.FAILURE_CAUSE',
      known: this.basic.basic_data.failure_causes,
      ...this.narrowed(settings.causes, failure_mechanism_subdivision_id, () =>
        this.admin.getFailureCauses({ failure_mechanism_subdivision_id }),
      ),
      group: sub('failure_cause'),
    });
  }
  maintenanceActivity(failure_cause_subdivision_id: Id | null) {
    return this.pick({
      title: 'WO_P.SOLUTION_MA',
      known: this.basic.basic_data.maintenance_activities,
      ...this.narrowed(settings.activities, failure_cause_subdivision_id, () =>
        this.admin.getMaintenanceActivities({ failure_cause_subdivision_id }),
      ),
    });
  }

  private narrowed(setting: number, id: Id | null, ask: () => Promise<ListReply>): Partial<FailureList> {
    return this.basic.getConfigInt(setting) === 1 && !isEmpty(id) ? { ask, askFirst: true } : {};
  }
  private pick(list: FailureList) {
    return this.dialogCtrl.open<PickedItem>(FailureAnalysisComponent, { list });
  }
}

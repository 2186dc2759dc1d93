/*
 * Describes a picker for the reason of a pause, made from a fixed list of statuses and not from a
 * request.
 */
import { TranslationService } from '../../core/translation.service';
import { StatusCatalog } from '../../services/records/status';
import { WorkOrderStatus } from '../../services/records/work-order';
import { Picker } from '../../shared/pickers/picker.component';

interface Pause {
  id: WorkOrderStatus;
  label: string;
}

const { waitingForParts, waitingForOutsourcing, onHold } = WorkOrderStatus;
/**
 * The picker shows the reasons in this order.
 */
const reasons = [waitingForParts, waitingForOutsourcing, onHold];

/** Why a work order stops: the reason is its new status. */
export const pauseStatus = (translate: TranslationService): Picker<Pause, Pause> => ({
  title: 'STATUS',
  size: Infinity,
  searchable: false,
  // Wrapped like an answer of the server, with everything in one page. The labels are still
  // translation keys here, and `text` translates them for display.
  browse: async () => ({ data: { items: reasons.map((id) => ({ id, label: StatusCatalog['wo'][id].name })) } }),
  text: ({ id, label }) => `${id} ${translate.instant(label)}`,
  result: (row) => row,
});

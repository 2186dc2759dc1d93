/*
 * Builds a route table in which each entry pairs a path with a function that opens one dialog.
 * That function draws what it needs from the object it is handed: `pickers` for ready-made
 * selections, `dialogCtrl` to open a component, `injector` to fetch a service. Dialogs named by a
 * class or helper of their own are imported inside the function, so their code loads when the
 * function runs and isn't pulled in with this table.
 */
import { Routes } from '@angular/router';
import { TranslationService } from './core/translation.service';
import { UserService } from './core/user.service';
import { dialogAddress } from './shared/page/dialog-address';

/** Dialogs that also have an address of their own. */
export const dialogs: Routes = [
  dialogAddress('modal-lf-arrivals', ({ pickers }) => pickers.lfArrival()),
  dialogAddress('modal-lf-asset-types', ({ pickers }) => pickers.lfAssetType()),
  dialogAddress('modal-lf-projects', ({ pickers }) => pickers.lfProject()),
  dialogAddress('modal-lf-purchases', ({ pickers }) => pickers.lfPurchase()),
  dialogAddress('modal-moulds-search', ({ pickers }) => pickers.mould()),
  dialogAddress('modal-search-freefield', ({ pickers }) => pickers.option('MENU.FREEFIELD/FREE_TABLE', '')),
  dialogAddress('select-user-batch-modal', ({ pickers }) => pickers.employees()),
  dialogAddress('selects-modal', ({ pickers }) => pickers.option('MENU.FREEFIELD/FREE_TABLE', '')),
  dialogAddress('modal-electronic-signature', async ({ dialogCtrl }) => {
    const { ModalElectronicSignatureComponent } = await import('./shared/workflow/electronic-signature.component');
    await dialogCtrl.open(ModalElectronicSignatureComponent, {}, 'orb-dialog');
  }),
  dialogAddress('modal-input-date-time', async ({ dialogCtrl }) => {
    const { ModalInputDateTimePage } = await import('./shared/inputs/date-time-modal.component');
    await dialogCtrl.open(ModalInputDateTimePage, {}, 'orb-datetimeInputModal');
  }),
  dialogAddress('modal-time-input', async ({ dialogCtrl }) => {
    const { ModalTimeInputPage } = await import('./shared/inputs/duration-modal.component');
    await dialogCtrl.open(ModalTimeInputPage, { data: {} }, 'orb-timeInputModal');
  }),
  dialogAddress('modal-offline', async ({ dialogCtrl }) => {
    const { ModalOfflinePage } = await import('./shared/offline/modal-offline.component');
    await dialogCtrl.open(ModalOfflinePage);
  }),
  dialogAddress('employee-work-orders-modal', async ({ dialogCtrl, injector }) => {
    const { EmployeeWorkOrdersModalComponent } = await import('./shared/pickers/employee-work-orders.component');
    // After an `await` Angular's `inject()` no longer has a context to work in, so the service
    // comes from the injector that was handed in.
    const userService = injector.get(UserService);
    // The signed-in user stands in as the chosen employee: code T7 and name Ann give the label "T7
    // Ann".
    const item = { code: userService.user.code, label: userService.getEmployee() };
    await dialogCtrl.open(EmployeeWorkOrdersModalComponent, { item });
  }),
  dialogAddress('issue-details-list', async ({ injector, pickers }) => {
    // The service class is also the key by which the injector finds it, so this import must finish
    // before the next line can ask for it.
    const { issuedMoulds, MouldReceiptService } = await import('./mould-documents/receipt');
    await pickers.pick(issuedMoulds(injector.get(MouldReceiptService)));
  }),
  dialogAddress('wo-status-modal', async ({ injector, pickers }) => {
    const { pauseStatus } = await import('./maintenance/execution/pause-status');
    await pickers.pick(pauseStatus(injector.get(TranslationService)));
  }),
];

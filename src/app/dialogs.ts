import { Injector, inject } from '@angular/core';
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
  // These fill the screen anyway.
  { path: 'modal-offline', loadComponent: () => import('./shared/offline/modal-offline.component').then((m) => m.ModalOfflinePage) },
  {
    path: 'employee-work-orders-modal',
    resolve: { item: () => self(inject(UserService)) },
    loadComponent: () => import('./shared/pickers/employee-work-orders.component').then((m) => m.EmployeeWorkOrdersModalComponent),
  },
  {
    path: 'issue-details-list',
    resolve: { picker: () => issuedMoulds(inject(Injector)) },
    loadComponent: () => import('./shared/pickers/picker.component').then((m) => m.PickerComponent),
  },
  {
    path: 'wo-status-modal',
    resolve: { picker: () => pauseReasons(inject(TranslationService)) },
    loadComponent: () => import('./shared/pickers/picker.component').then((m) => m.PickerComponent),
  },
];

const self = (userService: UserService) => ({ code: userService.user.code, label: userService.getEmployee() });
const pauseReasons = async (translate: TranslationService) => (await import('./maintenance/execution/pause-status')).pauseStatus(translate);
const issuedMoulds = async (injector: Injector) => {
  const { issuedMoulds, MouldReceiptService } = await import('./mould-documents/receipt');
  return issuedMoulds(injector.get(MouldReceiptService));
};

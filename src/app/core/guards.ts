import { inject } from '@angular/core';
import { CanMatchFn, RedirectCommand, Router } from '@angular/router';
import { DialogService } from './dialog.service';
import { StorageService } from './storage.service';
import { UserService } from './user.service';

const leadTo = (router: Router, path: string) => new RedirectCommand(router.parseUrl(path), { replaceUrl: true });

/** True when somebody is signed in, if need be by what is stored. */
function restored(userService: UserService, dialogCtrl: DialogService): Promise<boolean> {
  return userService.restore().catch(async (e) => {
    await dialogCtrl.handle_error(e);
    return false;
  });
}

/** The login page shows once the privacy notice is accepted … */
export const privacy: CanMatchFn = async () => {
  const router = inject(Router);
  const agreed = await inject(StorageService).get('privacy_agreed');
  return agreed !== null || leadTo(router, '/home/privacy-acceptance');
};

/** … and only to those who are not signed in. */
export const autoLogin: CanMatchFn = async () => {
  const router = inject(Router);
  return !(await restored(inject(UserService), inject(DialogService))) || leadTo(router, '/tabs');
};

/** Every other page needs a session: after a reload or by a link, the stored one is restored. */
export const session: CanMatchFn = async () => {
  const router = inject(Router);
  if (!(await restored(inject(UserService), inject(DialogService)))) return leadTo(router, '/login');
  // Left out of the first load.
  const { registerIcons } = await import('./icons');
  registerIcons();
  return true;
};

import { inject } from '@angular/core';
import { CanMatchFn, NavigationBehaviorOptions, RedirectCommand, Router } from '@angular/router';
import { addIcons } from 'ionicons';
import { DialogService } from './dialog.service';
import { StorageService } from './storage.service';
import { UserService } from './user.service';

/** Told to the login page when signing in again has just failed: it doesn't try, and fail, a second time. */
const NO_AUTO_LOGIN = 'noautologin';

const leadTo = (router: Router, path: string, options?: NavigationBehaviorOptions) =>
  new RedirectCommand(router.parseUrl(path), { replaceUrl: true, ...options });

/** True when somebody is signed in, if need be by what is stored. A failure is shown over the page that follows. */
function restored(userService: UserService, dialogCtrl: DialogService): Promise<boolean> {
  return userService.restore().catch((e) => {
    dialogCtrl.handle_error(e);
    return false;
  });
}

/** The login page shows once the privacy notice is accepted. */
export const privacy: CanMatchFn = async () => {
  const router = inject(Router);
  const agreed = await inject(StorageService).get('privacy_agreed');
  return agreed !== null || leadTo(router, '/home/privacy-acceptance');
};

/** The login page shows only to those who are not signed in. */
export const autoLogin: CanMatchFn = async () => {
  const router = inject(Router);
  if (router.currentNavigation()?.extras.info === NO_AUTO_LOGIN) return true;
  return !(await restored(inject(UserService), inject(DialogService))) || leadTo(router, '/tabs');
};

/** Every other page needs a session: after a reload or by a link, the stored one is restored. */
export const session: CanMatchFn = async () => {
  const router = inject(Router);
  if (!(await restored(inject(UserService), inject(DialogService)))) return leadTo(router, '/login', { info: NO_AUTO_LOGIN });
  // Loaded here, as the login page needs only a few icons.
  addIcons({ ...(await import('./icons')) });
  return true;
};

import { HttpContextToken } from '@angular/common/http';

/** Calls that are made without a session: sign-in and refresh. */
export const ANONYMOUS = new HttpContextToken(() => false);

import { Routes } from '@angular/router';

/** Pages for tests only: builds for development and tests put fixtures/routes.ts in the place of this file. */
export const fixtures: Routes = [];

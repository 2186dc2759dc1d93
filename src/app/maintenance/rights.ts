import type { UserService } from '../core/user.service';

/** User rights on the pages of this area, and on those of others that belong to work. */
export const rights = { workOrders: 2, execution: 42, permits: 49, requests: 1, issues: 17, requisitions: 32 };

/** Work orders have two: the higher one counts. */
export const levelOnWork = (user: UserService) => Math.max(user.getUserRight(rights.workOrders), user.getUserRight(rights.execution));

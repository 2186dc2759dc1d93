import type { UserService } from '../core/user.service';

/** User rights on the pages of this area. */
export const rights = { workOrders: 2, execution: 42, permits: 49 };

/** Work orders have two: the higher one counts. */
export const levelOnWork = (user: UserService) => Math.max(user.getUserRight(rights.workOrders), user.getUserRight(rights.execution));

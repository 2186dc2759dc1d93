import { guarded } from '../shared/page/guarded';

export default guarded([]);

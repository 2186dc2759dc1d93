import { guarded } from '../shared/page/record-page';

export default guarded([]);

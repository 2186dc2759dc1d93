import type { Row } from '../rows';
import { picture } from './pictures';

/** Photos that were taken when the failure was reported. */
const makeFiles = (workOrders: Row[], requests: Row[]): Row[] => {
  const photo = (kind: string, owner: number) => ({ kind, owner, name: 'machine.jpg', ext: 'jpg', base64: picture('machine').address });
  const reported = requests.filter((_, i) => i % 4 === 1);
  return [
    ...reported.map((r) => photo('request', r.mr_id)),
    ...reported.filter((r) => r.wo_id).map((r) => photo('wo', r.wo_id)),
    photo('wo', workOrders[0].wo_id),
  ].map((file, i) => ({
    id: i + 1,
    ...file,
  }));
};

/** Uploaded ones, each with the kind and the id of its record. */
export default ({ workOrders, requests }: Record<'workOrders' | 'requests', Row[]>) => ({ files: makeFiles(workOrders, requests) });

import type { Row } from '../rows';
import { picture } from './pictures';
import { WORK } from './work-orders';

type Before = Record<'workOrders' | 'requests' | 'archive', Row[]>;

/** Photos that were taken when the failure was reported, and what an old work order has kept. */
const makeFiles = ({ workOrders, requests, archive }: Before): Row[] => {
  const photo = (kind: string, owner: number) => ({ kind, owner, name: 'machine.jpg', ext: 'jpg', base64: picture('machine').address });
  const reported = requests.filter((_, i) => i % 4 === 1);
  return [
    ...reported.map((r) => photo('request', r.mr_id)),
    ...reported.filter((r) => r.wo_id).map((r) => photo('wo', r.wo_id)),
    photo('wo', workOrders[0].wo_id),
    ...Object.values(WORK).flatMap((wo_id) => [photo('wo', wo_id), photo('wo', wo_id)]), // before and after
    photo('wo', archive[0].wo_id),
    { kind: 'wo', owner: archive[0].wo_id, name: 'test report.pdf', ext: 'pdf', base64: '' },
    photo('trainings', 1),
    { kind: 'trainings', owner: 1, name: 'five rules.pdf', ext: 'pdf', base64: '' },
  ].map((file, i) => ({
    id: i + 1,
    ...file,
  }));
};

/** Uploaded ones, each with the kind and the id of its record. */
export default (factory: Before) => ({ files: makeFiles(factory) });

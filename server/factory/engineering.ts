import { now, Row } from '../rows';
import { NATURE } from './assets';

const TASKS =
  'Check oil level,Lubricate bearings,Clean guide rails,Check belt tension,Check emergency stop,Replace air filter,Check for leaks,Tighten screws,Measure temperature,Check guard switches,' +
  'Clean sensors,Check chain wear,Drain condensate,Check cable ducts,Test safety valve,Calibrate level probe';

const makeTasks = (): Row[] =>
  TASKS.split(',').map((task_name, i) => ({
    task_id: i + 1,
    task_code: `T-${101 + i}`,
    task_name,
    task_family_id: 1 + (i % 5),
    task_description: '',
  }));

const makeErrorMessages = (): Row[] =>
  [
    'E01 No bottles at infeed',
    'E02 Guard open',
    'E03 Motor overload',
    'E04 Air pressure low',
    'E05 Label roll empty',
    'E06 Temperature too high',
    'E07 Level sensor fault',
    'E08 Emergency stop',
  ].map((error_message, i) => ({ error_message_id: i + 1, error_message }));

const makeDocuments = (assets: Row[]): Row[] =>
  assets.slice(0, 34).map((asset, i) => ({
    document_id: i + 1,
    document_code: `DOC-${String(i + 1).padStart(3, '0')}`,
    document_name: `${['Manual', 'Wiring diagram', 'Lubrication chart'][i % 3]} ${asset.asset_name}`,
    document_basename: `${['manual', 'wiring', 'lubrication'][i % 3]}-${i + 1}`,
    document_extension: 'pdf',
    document_type: ['Manual', 'Diagram', 'Chart'][i % 3],
    document_release: 0,
    asset_id: asset.asset_id,
  }));

const makePlans = (assets: Row[], tasks: Row[]): Row[] =>
  assets
    .filter((a) => a.asset_nature === NATURE.physical)
    .slice(0, 36)
    .map((asset, i) => ({
      mp_id: i + 1,
      mp_code: `MP-${String(i + 1).padStart(3, '0')}`,
      mp_name: `${['Weekly check', 'Monthly service', 'Yearly overhaul'][i % 3]} ${asset.asset_name}`,
      mp_asset_id: asset.asset_id,
      mp_type_id: i % 3 === 0 ? 4 : 3,
      mp_priority_id: 3,
      mp_speciality_id: 1 + (i % 5),
      mp_behavior: ['P', 'S', 'F'][i % 3],
      mp_period: [1, 1, 1][i % 3],
      mp_period_unit: ['W', 'M', 'Y'][i % 3],
      mp_duration: ['00:30', '02:00', '08:00'][i % 3],
      mp_description: '',
      mp_template: '',
      mp_status: i % 9 === 8 ? 2 : 1,
      mp_next_date: now((i % 20) - 2).slice(0, 10),
      mp_last_finish_time: now(-7 - i),
      mp_cost_center_id: asset.asset_cost_center_id,
      mp_responsible_id: asset.asset_responsible_id,
      mp_creation_time: '2024-02-01 09:00:00',
      mp_creator: 'E002 Martin Keller',
      /** Runs before (0) or after (1) another work order on the asset; null: on its own. */
      asset_sop_after_wo: i % 12 === 3 ? 0 : i % 12 === 7 ? 1 : null,
      task_ids: [0, 1, 2, 3].map((k) => tasks[(i + k * 3) % tasks.length].task_id),
    }));

export default ({ assets }: Record<'assets', Row[]>) => {
  const tasks = makeTasks();
  return { tasks, plans: makePlans(assets, tasks), documents: makeDocuments(assets), errorMessages: makeErrorMessages() };
};

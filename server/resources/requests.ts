import type { Factory } from '../factory';
import { blankWorkOrder } from '../factory/work-orders';
import { flat, nextId, now, pick, Row } from '../rows';
import { Area, Call, choose, done, Entry, Refused } from '../store';
import { filesOf } from './files';
import { requestView } from './views';

export default (factory: Factory): Area => {
  const { requests, declined, workOrders } = factory;
  const view = (request: Row) => flat(requestView(factory, request));
  const mine = (request: Row, { user }: Call) => request.mr_requester_id === user.employee_id;
  const picturePath = (id: number) => {
    const [file] = filesOf(factory, 'request', id);
    return file ? `/orbek/api/v1/files/attachments/${file.id}` : '';
  };
  const tile = (request: Row): Row => ({
    id: request.mr_id,
    name: request.mr_name,
    asset: request.asset,
    time: request.mr_request_time,
    status: request.mr_status,
    priority_name: request.priority_name,
    priority_color: request.priority_color,
    has_pic: filesOf(factory, 'request', request.mr_id).length ? 1 : 0,
    path: picturePath(request.mr_id),
    wo_status: request.wo_status,
  });

  /** What each tab of the list shows: by status, and what is finished by the work order's. */
  const inTab = (request: Row, tab: string) => {
    const finished = pick(workOrders, 'wo_id', request.wo_id).wo_status >= 6;
    return tab === 'finished' ? finished : String(request.mr_status) === tab && !finished;
  };
  const open: Entry = {
    path: 'requests/request',
    besides: ['color', 'statusLabel'], // as the page shows it
    key: 'mr_id',
    id: 'mr_id',
    rows: requests,
    view,
    row: (request, call) => ({ ...tile(request), can_confirm: request.wo_status === 6 && mine(request, call) }),
    filter: {
      page_type: (request, type, call) => {
        if (type === 'my_mr') return mine(request, call);
        if (type === 'to_preval') return request.mr_status === 0;
        return type !== 'to_val' || request.mr_status < 6;
      },
      mr_status_tab: inTab,
    },
    extra(call) {
      const all = choose(open, call, 'mr_status_tab');
      const count = (tab: string) => all.filter((request) => inTab(request, tab)).length;
      return {
        indicators: {
          nb_status_0: count('0'),
          nb_status_1: count('1'),
          nb_status_6: count('6'),
          nb_finished: count('finished'),
          nb_all: all.length,
        },
      };
    },
    sections({ mr_id }) {
      const attachments = filesOf(factory, 'request', mr_id);
      return attachments.length ? { attachments } : {};
    },
    // a new request names the work order that it follows up
    create: ({ wo_id = null }, { user }) => ({
      mr_previous_wo_id: wo_id,
      wo_id: null,
      mr_requester_id: user.employee_id,
      mr_request_time: now(),
      mr_status: 0,
      ur: 2,
    }),
    steps: {
      prevalid: (request, _body, call) => done(call, { mr_status: (request.mr_status = 1) }),
      valid(request, _body, call) {
        if (request.mr_status >= 6) throw new Refused(412, { message: 'This request has been validated already.' });
        const wo_id = nextId(workOrders, 'wo_id');
        workOrders.unshift({
          ...blankWorkOrder(),
          wo_id,
          wo_name: request.mr_name,
          wo_asset_id: request.mr_asset_id,
          wo_type_id: request.mr_type_id,
          wo_priority_id: request.mr_priority_id,
          wo_speciality_id: request.mr_speciality_id,
          wo_failure_mode_id: request.mr_failure_mode_id ?? 0,
          wo_error_message_id: request.mr_error_message_id,
          wo_impact_function: request.mr_impact_function,
          wo_failure_time: request.mr_failure_time,
          wo_description: request.mr_description,
          wo_previous_wo_id: request.mr_previous_wo_id ?? null,
          wo_creator_id: call.user.employee_id,
          wo_creation_time: now(),
          mr_id: request.mr_id,
          history: [{ field: 'wo_status', value: 0, user: call.user.employee_name, time: now() }],
        });
        for (const file of factory.files.filter((f) => f.kind === 'request' && String(f.owner) === String(request.mr_id))) {
          factory.files.push({ ...file, id: nextId(factory.files, 'id'), kind: 'wo', owner: wo_id });
        }
        Object.assign(request, { mr_status: 6, wo_id });
        return done(call, { wo_id });
      },
      delete(request, { mr_cancel_description = '' }, call) {
        requests.splice(requests.indexOf(request), 1);
        declined.unshift({
          ...request,
          mr_status: 9,
          mr_cancel_description,
          mr_canceller_id: call.user.employee_id,
          mr_cancel_time: now(),
        });
        return done(call);
      },
    },
  };

  return {
    entries: [
      open,
      {
        path: 'requests/cancelled',
        key: 'mr_id',
        id: 'mr_id',
        rows: declined,
        view(request) {
          const shown = view(request);
          const mode = pick(factory.codes.failureModes, 'id', request.mr_failure_mode_id);
          const renamed = ['type', 'priority', 'speciality'].flatMap((kind) =>
            ['code', 'name'].map((part) => [`mr_${kind}_${part}`, shown[`${kind}_${part}`]]),
          );
          return { ...shown, ...Object.fromEntries(renamed), mr_failure_mode_code: mode.code ?? '', mr_failure_mode_name: mode.name ?? '' };
        },
        row: tile,
      },
    ],
  };
};

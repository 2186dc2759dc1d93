import type { Factory } from '../factory';
import { flat, label, pick, Row } from '../rows';
import { Area, audit, done } from '../store';

/** The kinds of work permits. */
export default ({ permitTypes }: Factory): Area => ({
  entries: [
    {
      path: 'risks/work_permits',
      key: 'wp_code',
      id: 'wp_id',
      rows: permitTypes,
      view: flat,
      row: (wp) => ({ ...wp, id: wp.wp_id, code: wp.wp_code, name: wp.wp_name, label: label(wp, 'wp_') }),
      sections: (wp) => ({ levels: wp.levels ?? [] }),
      lines: { valid: 'wp_valid' },
      ...audit('wp_'),
    },
  ],
  special: {
    'GET risks/work_permits/:code/levels/:level'({ args: [code, level] }) {
      const type = pick(permitTypes, 'wp_code', code);
      return {
        data: {
          item: type.levels?.find((l: Row) => String(l.level) === level) ?? { level: Number(level), name: '' },
          details: (type.valid ?? []).filter((v: Row) => String(v.wp_valid_sequence) === level),
        },
      };
    },
    'PUT risks/work_permits/:code/levels/:level'(call) {
      const type = pick(permitTypes, 'wp_code', call.args[0]);
      type.levels = [
        ...(type.levels ?? []).filter((l: Row) => String(l.level) !== call.args[1]),
        { ...call.body, level: Number(call.args[1]) },
      ];
      return { data: done(call) };
    },
    'POST risks/work_permits_valid/:code'(call) {
      const type = pick(permitTypes, 'wp_code', call.args[0]);
      const wp_valid = 1 + Math.max(0, ...(type.valid ??= []).map((v: Row) => v.wp_valid));
      type.valid.push({ ...call.body, wp_valid });
      return { data: done(call, { id: wp_valid }) };
    },
  },
});

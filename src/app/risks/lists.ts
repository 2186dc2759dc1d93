/*
 * Describes the record lists of this area as data. Each entry tells how a chosen filter becomes
 * the server's query and how a row becomes a tile. The exams spell out their title, page and
 * service, while the other entries start from a kind described elsewhere.
 */
import { inject } from '@angular/core';
import { UserService } from '../core/user.service';
import { words } from '../core/labels';
import { ofKind, recordList } from '../shared/list/record-list';
import { ExamStatus, ExamsService } from './exams/exams.service';
import { certificates, tests } from './renewable/kinds';
import { skills } from './skills/skills';
import { workPermits } from './work-permits/work-permit-type';

/**
 * Serves as the entry in filters and as the value that query() compares with, so both have to use
 * this constant.
 */
const MINE = 'CERTIFICATE_P.MINE';

export const lists = [
  recordList({
    ...ofKind(certificates),
    query: (filter) => {
      // False unless the filter is MINE, and then the fallback below asks for everybody's. Since
      // inject() is called here, query() has to run in an injection context.
      const mine = filter === MINE && { list_type: 'mine', employee_name: inject(UserService).user.code }; // despite its name the server expects the code
      return { data_type: 'tablesorter', ...(mine || { list_type: 'all', employee_name: '' }) };
    },
    tile: ({ certificate_id, certificate_name, employee_name }) => ({
      code: certificate_id,
      text: words(certificate_id, certificate_name),
      notes: [employee_name],
    }),
    filters: [MINE],
  }),
  recordList({
    ...ofKind(tests),
    query: () => ({ data_type: 'tablesorter' }),
    tile: ({ test_id, test_name, test_number, test_type, asset }) => ({
      code: test_id,
      text: words(test_id, test_name),
      notes: [
        ['ASSET', asset],
        ['TEST_P.TEST_NUMBER', test_number],
        ['TEST_P.TEST_TYPE', test_type],
      ],
    }),
  }),
  recordList({
    ...ofKind(skills),
    query: () => ({ data_type: 'tablesorter' }),
    tile: ({ employee_code, employee_name }) => ({ code: employee_code, text: words(employee_code, employee_name) }),
  }),
  recordList({
    title: 'MENU.EXAMS',
    page: '/risks/exams',
    service: ExamsService,
    // The filter is itself a status number, 0, 5 or 6, and goes to the server as it is.
    query: (exam_status) => ({ data_type: '', exam_status }),
    tile: ({ exam_id, exam_name, exam_status }) => ({ code: exam_id, text: words(exam_id, exam_name), status: exam_status }),
    badge: 'exam',
    filters: Object.values(ExamStatus),
  }),
  recordList({
    ...ofKind(workPermits),
    query: () => ({ data_type: 'tablesorter' }),
    tile: ({ wp_code, wp_name }) => ({ code: wp_code, text: words(wp_code, wp_name) }),
  }),
];

import { now, Row } from '../rows';
import type { Person } from './people';

/** Levels of a work permit, and the roles that may sign them. */
const SIGNERS = [
  [1, 2],
  [1, 3],
  [2, 5],
  [2, 2],
  [3, 2],
];

/** Kinds of work permits, with the levels that sign them. */
const makePermitTypes = (): Row[] =>
  ['HOT:Hot work', 'HGT:Work at height', 'ELE:Electrical work', 'CON:Confined space', 'LOT:Lock-out'].map((text, i) => {
    const [wp_code, wp_name] = text.split(':');
    const wp_level = 1 + (i % 3);
    return {
      wp_id: i + 1,
      wp_code,
      wp_name,
      wp_status: 1,
      wp_level,
      wp_description: '',
      wp_creation_time: '2024-01-15 09:00:00',
      wp_creator: 'E002 Martin Keller',
      wp_last_update_time: '2024-01-15 09:00:00',
      wp_updater: 'E002 Martin Keller',
      levels: Array.from({ length: wp_level }, (_, k) => ({ level: k + 1, name: ['Shift leader', 'Safety officer', 'Manager'][k] })),
      valid: SIGNERS.filter(([level]) => level <= wp_level).map(([wp_valid_sequence, wp_valid_role], k) => ({
        wp_valid: k + 1,
        wp_valid_sequence,
        wp_valid_role,
      })),
    };
  });

/** Some run out soon, so that somebody has to renew them. */
const makeCertificates = (people: Person[]): Row[] =>
  people.slice(0, 18).map((person, i) => {
    const type = 1 + (i % 5);
    return {
      certificate_id: i + 1,
      certificate_number: `C-${2000 + i}`,
      certificate_name: ['Electrical work', 'Welding', 'Fork-lift driving', 'Work at height', 'First aid'][type - 1],
      certificate_employee_id: person.employee_id,
      employee_code: person.employee_code,
      employee_name: person.employee_name,
      certificate_type_id: type,
      certificate_creation_time: '2024-03-01 09:00:00',
      certificate_creator: 'E002 Martin Keller',
      renewals: [
        {
          certificate_id: i + 1,
          certificate_renewal_id: i + 1,
          certificate_renewal_issue_date: now(-700 + i * 10).slice(0, 10),
          certificate_renewal_expiration_date: now(30 + i * 25).slice(0, 10),
          certificate_renewal_review_date: now(i * 25).slice(0, 10),
          certificate_renewal_issuer: 'Training centre North',
          certificate_renewal_remarks: '',
          certificate_renewal_saved_by: 'E002 Martin Keller',
        },
      ],
    };
  });

export default ({ people }: { people: Person[] }) => ({ permitTypes: makePermitTypes(), certificates: makeCertificates(people) });

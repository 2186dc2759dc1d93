/*
 * Builds the code lists that the other records refer to by id. Most are written as one text and
 * cut up by a helper, which numbers the entries by position; the maintenance types have ids
 * written by hand. Lists that depend on another one, such as classes on categories, name its ids
 * in an array that runs parallel to the text.
 */
import type { Row } from '../rows';

/**
 * Entries are separated by a comma and a space, and the id is the position + 1. A new entry
 * therefore belongs at the end: in the middle it would shift the ids after it, and records would
 * point to another code. The extra fields are spread last and get the index from 0, not the id.
 */
const coded = (texts: string, more: (i: number) => Row = () => ({})): Row[] =>
  texts.split(', ').map((text, i) => {
    const [code, name] = text.split(/:/);
    return { id: i + 1, code, name, label: `${code} ${name}`, ...more(i) };
  });

/** The factory's code lists. */
export function makeCodes() {
  // One for each priority, in the same order. A fifth priority would need a fifth colour, or its
  // color would be undefined.
  const COLOURS = ['#d32f2f', '#f57c00', '#fbc02d', '#388e3c'];
  // The ids are unique across all three lists and not in order within them, so a new type needs
  // one that none of the three uses.
  const types: Record<'corr' | 'prev' | 'imp', Row[]> = {
    corr: [
      { id: 1, code: 'CM', name: 'Corrective maintenance', in_wo: 1, in_mr: 1, type_nb_valid: 0 },
      { id: 2, code: 'BR', name: 'Breakdown', in_wo: 1, in_mr: 1, type_nb_valid: 1 },
      { id: 5, code: 'PUB', name: 'Public areas', in_wo: 1, type_nb_valid: 0 },
      { id: 9, code: 'OUT', name: 'Outsourced work', in_wo: 1, type_nb_valid: 0 },
      { id: 10, code: 'INC', name: 'Incident', in_wo: 0, type_nb_valid: 0 },
    ],
    prev: [
      { id: 3, code: 'PM', name: 'Preventive maintenance', in_wo: 1, type_nb_valid: 0 },
      { id: 4, code: 'INSP', name: 'Inspection', in_wo: 1, type_nb_valid: 0 },
    ],
    imp: [
      { id: 7, code: 'IMP', name: 'Improvement', in_wo: 1, type_nb_valid: 0 },
      { id: 6, code: 'MOD', name: 'Modification', in_wo: 0, type_nb_valid: 4 },
      { id: 8, code: 'MI', name: 'Overhaul', in_wo: 1, type_nb_valid: 0 },
    ],
  };
  // The parallel arrays hold ids, not indexes. For classes, the fourth value 2 puts pumps into
  // utilities; for assetTypes, the third value 4 ties centrifugal to pumps. Classes 3, 7, 8 and 9
  // have no type, so assets of these classes get null there.
  return {
    types,
    priorities: coded('P1:Immediately, P2:Today, P3:This week, P4:When convenient', (i) => ({ color: COLOURS[i] })),
    impacts: coded('1:Function lost, 2:Function reduced, 3:No effect'),
    costCenters: coded('4100:Filling, 4200:Packing, 4300:Utilities, 4400:Warehouse, 4500:Workshop'),
    assetStatus: coded('USE:In use, STB:Stand-by, REP:Under repair, OUT:Out of service, DIS:Disposed'),
    criticality: coded('A:Stops production, B:Slows production, C:No effect on production'),
    functions: coded('FIL:Fills bottles, PCK:Packs bottles, UTI:Supplies energy, TRA:Moves goods, MEA:Measures'),
    taskFamilies: coded('LUB:Lubrication, INS:Inspection, CLN:Cleaning, REP:Replacement, ADJ:Adjustment'),
    certificateTypes: coded('ELE:Electrical work, WLD:Welding, FRK:Fork-lift driving, HGT:Work at height, AID:First aid'),
    calibrationTypes: coded('EXT:In a laboratory, INT:In the workshop'),
    testTypes: coded('SAF:Safety test, TIG:Tightness test, LOD:Load test'),
    categories: coded('MEC:Machines, UTI:Utilities, VEH:Vehicles, MEA:Measuring instruments, ITE:IT equipment, MLD:Moulds'),
    classes: coded(
      'FILL:Filling machines, PACK:Packing machines, CONV:Conveyors, PUMP:Pumps, COMP:Compressors, FORK:Fork-lifts, MEAS:Instruments, COMPU:Computers, BLOW:Blow moulds',
      (i) => ({
        category_id: [1, 1, 1, 2, 2, 3, 4, 5, 6][i],
      }),
    ),
    assetTypes: coded('ROT:Rotary, LIN:Linear, CEN:Centrifugal, SCR:Screw, ELE:Electric', (i) => ({ class_id: [1, 2, 4, 5, 6][i] })),
    spCategories: coded('MEC:Mechanical parts, ELE:Electrical parts, CON:Consumables'),
    spClasses: coded('BEA:Bearings, SEA:Seals, SEN:Sensors, LUB:Lubricants, BEL:Belts', (i) => ({ category_id: [1, 1, 2, 3, 1][i] })),
    spTypes: coded('BAL:Ball bearing, ROL:Roller bearing, ORI:O-ring, IND:Inductive, OPT:Optical, GRE:Grease', (i) => ({
      class_id: [1, 1, 2, 3, 3, 4][i],
    })),
    failureModes: coded('STP:Does not run, LEA:Leaks, NOI:Noise, HOT:Overheats, OUT:Wrong output, JAM:Jams', (i) => ({
      category_id: i < 3 ? 1 : 2,
    })),
    failureMechanisms: coded('WEA:Wear, COR:Corrosion, FAT:Fatigue, SHO:Short circuit, CLO:Clogging'),
    failureCauses: coded('LUB:No lubrication, AGE:Age, OPE:Wrong operation, MAT:Wrong material, INS:Wrong installation'),
    activities: coded('REP:Replaced, ADJ:Adjusted, CLN:Cleaned, LUB:Lubricated, RST:Restarted'),
  };
}
/**
 * Taken from the function itself, so a list added there is known to the users of this type at
 * once.
 */
export type Codes = ReturnType<typeof makeCodes>;

/**
 * Each call builds new lists, so changes to one set don't reach another.
 */
export default () => ({ codes: makeCodes() });

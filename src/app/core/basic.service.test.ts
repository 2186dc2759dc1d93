/*
 * Checks how `BasicService` falls back: on the caller's default for settings, on the empty
 * `BasicData` for a stored copy.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { BasicService } from './basic.service';

it('reads configuration items', () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient()] });
  const basic = TestBed.inject(BasicService);
  basic.basic_data.config = [
    { id: 1, value: '0' },
    { id: 1, value: '5' },
    { id: 2, value: '' },
    { id: 3, value: '1,2, 3' },
  ];
  const read = (id: number) => [
    basic.getConfig(id),
    basic.getConfigInt(id, 9),
    basic.getConfigString(id, 'x'),
    basic.getConfigIntArray(id, [9]),
    basic.getConfigStringArray(id, ['x']),
  ];
  // One row per id: the first of two entries wins, and its '0' is a value, not a gap. For id 3
  // `Number` ignores the blank in ' 3', which the string array keeps.
  expect([1, 2, 3, 4].map(read)).toEqual([
    ['0', 0, '0', [0], ['0']],
    ['', 9, 'x', [9], ['x']],
    ['1,2, 3', NaN, '1,2, 3', [1, 2, 3], ['1', '2', ' 3']],
    [undefined, 9, 'x', [9], ['x']],
  ]);
});

it('what the server leaves out, or sends as null, is empty', () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient()] });
  // `getCopy(7)` compares the owner as text; without this entry it returns undefined.
  localStorage.setItem('last_bd_user', '7');
  localStorage.setItem('basic_data_velto', JSON.stringify({ types: { corr: null }, message_board: null, signatures: null }));
  const { types, message_board, signatures } = TestBed.inject(BasicService).getCopy(7)!;
  expect([types.corr, types.prev, message_board.message_board_status, signatures]).toEqual([[], [], 0, []]);
});

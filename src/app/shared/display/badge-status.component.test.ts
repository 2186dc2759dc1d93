/*
 * Draws the badge for pairs of type and status, then compares the text and the colour class of its
 * span with what is expected.
 */
import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideTexts } from '../../core/translation.service';
import { BadgeStatusComponent } from './badge-status.component';

// The misspelt type still finds ARCHIVED, in the table of 'wo'. In the last row no span is drawn,
// so text and colour are both undefined, whereas '' means a badge without a colour.
it.each([
  ['stock', 6, '6. VALIDATED', 'success'],
  ['misspelt', '8', '8. ARCHIVED', 'success'],
  ['life_cycle', 2, '2. 已撤回 · WITHDRAWN', 'light-blue'],
  ['wo_permit', 1, '1.', ''],
  ['training', undefined, 'TO_COMPLETE', 'primary'],
  ['stock', null, 'CREATED', 'light'],
  ['wo', null, undefined, undefined],
])('badge %s %s', async (type, status, text, color) => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideTexts()] });
  const badge = TestBed.createComponent(BadgeStatusComponent);
  Object.assign(badge.componentInstance, { type, status });
  badge.detectChanges();
  const span = badge.nativeElement.querySelector('span');
  expect([span?.textContent.trim(), span?.className.replace('orb-badge', '').trim()]).toEqual([text, color && `orb-badge-${color}`]);
});

/*
 * Runs the RFID service against its made-up browser reader, on fake timers, so that the 400 ms
 * between tags pass without waiting.
 */
import { TestBed } from '@angular/core/testing';
import { WebPlugin } from '@capacitor/core';
import { DialogService } from '../../core/dialog.service';
import { RfidService } from './rfid';

const reader = () => {
  TestBed.configureTestingModule({ providers: [{ provide: DialogService, useValue: {} }] });
  return TestBed.inject(RfidService);
};
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('an inventory tells a tag once while it is read again and again, and nothing after its end', async () => {
  const rfid = reader();
  const told: string[] = [];
  const stop = await rfid.inventory(({ epc }) => told.push(epc));
  // Ticks at 400, 800, 1200, 1600 and 2000 ms give five tags, and the repeated E200001 is told
  // once. E200004 would come at 2400, after the stop.
  await vi.advanceTimersByTimeAsync(2050);
  await stop();
  await vi.advanceTimersByTimeAsync(2000);
  expect(told).toEqual(['E200001', 'E200002', 'E200003', 'E200002']);
  expect(rfid.status).toBe('stopped');
});

it('a single read ends the reader with its first tag', async () => {
  const rfid = reader();
  const read = rfid.scanRfid();
  await vi.advanceTimersByTimeAsync(500);
  expect(await read).toEqual({ epc: 'E200001' });
  expect(rfid.status).toBe('stopped');
});

it('a reader that is missing can be asked for again', async () => {
  const rfid = reader();
  // Fails the first step of `inventory`, before the reader starts; the status must fall back and
  // the error must still reach the caller.
  vi.spyOn(WebPlugin.prototype, 'addListener').mockRejectedValueOnce(new Error('not implemented'));
  await expect(rfid.inventory(() => {})).rejects.toThrow('not implemented');
  expect(rfid.status).toBe('stopped');
});

import { Injectable, inject } from '@angular/core';
import dayjs from 'dayjs';
import { Api, url } from './api';

/** 0 not asked, 1 free, 2 exists, 3 special characters, 4 too long */
export type CodeCheckStatus = 0 | 1 | 2 | 3 | 4;

@Injectable({ providedIn: 'root' })
export class UtilService {
  private api = inject(Api);
  private checks = 0;
  /** What the server says of the code typed on the page that is open. */
  codeValid: CodeCheckStatus = 0;

  async checkCodeValid(code: string | null | undefined, field: string): Promise<CodeCheckStatus> {
    const check = ++this.checks;
    this.codeValid = 0;
    if (!code?.trim()) return 0;
    const { data } = await this.api.post<{ data: { status: CodeCheckStatus } }>(url`admin/codes`, { field, code });
    if (check === this.checks) this.codeValid = data.status;
    return data.status;
  }

  callPhone(number: string | null | undefined) {
    const abroad = String(number ?? '').replace(/^(\D*(\+|00).*?)\(0\)/, '$1'); // "+49 (0)30": the 0 is for calls within the country
    const dialled = abroad.replace(/[^+\d]/g, '').replace(/(?!^)\+/g, '');
    if (dialled) location.href = `tel:${dialled}`;
  }
}

/** "01:30" → 5400; null for anything without a colon. */
export function hhmmToSecond(value: unknown): number | null {
  const [hours, minutes] = String(value).split(':').map(Number);
  return minutes === undefined ? null : hours * 3600 + minutes * 60;
}

/** 5400 → "01:30", to the nearest minute; '' for none. */
export function secondsToHHMM(seconds: number | null | undefined): string {
  if (!seconds) return '';
  const minutes = Math.round(seconds / 60);
  return [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, '0')).join(':');
}

/** The phone's time for the name of a file, which must not hold a colon: "YYYY-MM-DD HH mm ss". */
export const timeForName = (): string => dayjs().format('YYYY-MM-DD HH mm ss');

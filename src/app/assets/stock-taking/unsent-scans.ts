/*
 * Keeps one list of scans per key in memory and writes each change through to storage. The page
 * must load a list before it adds or drops, otherwise these start from an empty list and overwrite
 * what is stored.
 */
import { Injectable, inject } from '@angular/core';
import { StorageService } from '../../core/storage.service';
import { UrlService } from '../../core/url.service';
import { UserService } from '../../core/user.service';
import { StockTakingScan } from './stock-taking.service';

/** Counted assets that the server may not have yet. The phone keeps them, under their user, server and stock-taking. */
@Injectable({ providedIn: 'root' })
export class UnsentScans {
  private storage = inject(StorageService);
  private urls = inject(UrlService);
  private userService = inject(UserService);
  private lists = new Map<string, StockTakingScan[]>();

  /** Reads those of former visits. */
  async load(code: string) {
    const key = this.keyOf(code);
    const stored = (await this.storage.get(key)) ?? [];
    // A list in memory stands: it may be newer, and its objects are those that the page compares
    // by identity.
    if (!this.lists.has(key)) this.lists.set(key, stored);
  }
  of(code: string): StockTakingScan[] {
    return this.lists.get(this.keyOf(code)) ?? [];
  }
  add(code: string, scans: StockTakingScan[]) {
    return this.keep(code, [...this.of(code), ...scans]);
  }
  drop(code: string, scans: StockTakingScan[]) {
    // Compares objects, not contents: an equal scan made anew would stay.
    const left = this.of(code).filter((scan) => !scans.includes(scan));
    return this.keep(code, left);
  }
  private keep(code: string, scans: StockTakingScan[]) {
    const key = this.keyOf(code);
    // Set at once, so the next call builds on it while storage still writes.
    this.lists.set(key, scans);
    return this.storage.set(key, scans);
  }
  private keyOf(code: string): string {
    return `counted_${this.userService.getUserId()}_${this.urls.purl}_${code}`;
  }
}

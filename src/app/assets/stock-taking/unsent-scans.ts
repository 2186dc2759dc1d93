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

  async of(code: string): Promise<StockTakingScan[]> {
    const key = this.keyOf(code);
    const stored = this.lists.get(key) ?? (await this.storage.get(key)) ?? [];
    if (!this.lists.has(key)) this.lists.set(key, stored);
    return [...this.lists.get(key)!];
  }
  async add(code: string, scans: StockTakingScan[]) {
    await this.of(code);
    await this.keep(code, (all) => [...all, ...scans]);
  }
  async drop(code: string, scans: StockTakingScan[]) {
    await this.keep(code, (all) => all.filter((scan) => !scans.includes(scan)));
  }
  private async keep(code: string, change: (all: StockTakingScan[]) => StockTakingScan[]) {
    const key = this.keyOf(code);
    const scans = change(this.lists.get(key)!);
    this.lists.set(key, scans);
    await this.storage.set(key, scans);
  }
  private keyOf(code: string): string {
    return `counted_${this.userService.getUserId()}_${this.urls.purl}_${code}`;
  }
}

import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Preferences } from '@capacitor/preferences';

/** JSON values that survive a restart. */
@Injectable({ providedIn: 'root' })
export class StorageService {
  async get<T = any>(key: string): Promise<T | null> {
    const { value } = await Preferences.get({ key });
    return value === null ? null : JSON.parse(value);
  }
  set(key: string, value: unknown): Promise<void> {
    return Preferences.set({ key, value: JSON.stringify(value ?? null) });
  }
  remove(key: string): Promise<void> {
    return Preferences.remove({ key });
  }

  /** A secret; what an earlier version left in the plain store is still read. */
  async getSecret(key: string): Promise<string | null> {
    const vault = await protectedStore();
    return ((await vault?.SecureStorage.get(key)) as string | null | undefined) ?? this.get(key);
  }
  /** Keeps a secret in the phone's protected store. A browser has none: there it is kept only `inBrowser`, in the plain one. */
  async setSecret(key: string, value: string | null, { inBrowser = false } = {}): Promise<void> {
    const vault = await protectedStore();
    if (!vault && inBrowser && value !== null) return this.set(key, value);
    await (value === null ? vault?.SecureStorage.remove(key) : vault?.SecureStorage.set(key, value));
    await this.remove(key);
  }
}

const protectedStore = async () => (Capacitor.isNativePlatform() ? import('@aparajita/capacitor-secure-storage') : undefined);

import { HttpErrorInfo } from '../../core/failure';
import type { Api } from '../../services/api';

/** So long anybody waits where nothing answers at all. */
const PATIENCE = 3000;

/** A reading before something is sent only protects: where the server refuses it, it holds nothing up. */
export function onlyProtects(failure: HttpErrorInfo): undefined {
  const { status = 0, noAnswer } = failure;
  if (noAnswer || (status !== 403 && status < 500)) throw failure;
}
/**
 * Reads before something is sent. A slow server is waited for as long as any call may take; what `waits` on the phone can do
 * with what was read before.
 */
export async function patiently(api: Api, read: () => Promise<void>, waits: boolean): Promise<void> {
  let timer: unknown;
  const silence = new Promise<never>((_, fail) => {
    const end = async () => (waits || !(await api.isThere(PATIENCE / 3))) && fail(new HttpErrorInfo('TimeoutError'));
    timer = setTimeout(end, waits ? PATIENCE : (PATIENCE * 2) / 3);
  });
  try {
    await Promise.race([(waits ? api.within(PATIENCE, read) : read()).catch(onlyProtects), silence]);
  } catch (e) {
    api.isSilent ||= (e as HttpErrorInfo).noAnswer;
    if (!waits || !api.isSilent) throw e;
  } finally {
    clearTimeout(timer as number);
  }
}

import { HttpBackend, HttpErrorResponse, HttpRequest, HttpResponse, provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { from } from 'rxjs';
import { DialogService } from '../../core/dialog.service';
import { HttpErrorInfo, Refusal } from '../../core/failure';
import { provideTexts } from '../../core/translation.service';
import { UserService } from '../../core/user.service';
import { FileService } from '../device/files';
import { WorkOrderStatus } from '../records/work-order';
import { Change, SyncWorkorderService, WorkOrderDetails } from './sync-workorder.service';

/** A phone without a screen, for tests. It shows what its user has heard, and what has left it. */
export class Phone {
  /** Its storage, which outlives the app, and how many records can still be stored there. */
  disk = new Map<string, string>();
  room = Infinity;
  user = 1;
  toasts: string[] = [];
  alerts: string[] = [];

  /** A work order as the server has it, and what else it holds; where `reads` answers nothing, it is what any reading gives. */
  work: Record<string, any> = { wo_id: 7, wo_status: 3, wo_impact_function: 'A' };
  sections: Record<string, any> = {};
  reads: (path: string, query: URLSearchParams) => unknown = () => undefined;
  sent: { path: string; body: any }[] = [];
  /** What the server does with a request: a number is a failure, an object its answer. */
  server: (path: string, body: any, method: string, query?: string) => unknown = () => undefined;

  private starts = 0;

  constructor() {
    localStorage.clear();
  }

  /** Starts the app. The one before is dead, whatever it was doing. */
  async start(): Promise<SyncWorkorderService> {
    TestBed.resetTestingModule();
    const start = ++this.starts;
    const mustLive = () => (start === this.starts ? undefined : new Promise<void>(() => {}));
    const files = {
      readRecord: async (name: string) => JSON.parse(this.disk.get(name) ?? 'null') ?? undefined,
      writeRecord: async (name: string, record: unknown) => {
        await mustLive();
        if (this.room-- < 1) throw new Refusal('DIALOG.NOT_STORED');
        this.disk.set(name, JSON.stringify(record));
      },
      removeRecord: async (name: string) => {
        await mustLive();
        this.disk.delete(name);
      },
      recordNames: async () => [...this.disk.keys()],
      read: async () => new Blob(['content']),
      remove: async () => {},
    };
    const dialogs = {
      presentToast: (text: string) => this.toasts.push(text),
      stdAlert: async (_: string, text: string) => {
        this.alerts.push(text);
        return { onDidDismiss: async () => {} };
      },
      handle_error: async () => {},
      reason: () => 'No',
    };
    const user = { getUserId: () => this.user, getEmployee: () => 'T1 Tina', display: String, user: { code: 'T1', name: 'Tina' } };
    TestBed.configureTestingModule({
      teardown: { destroyAfterEach: false }, // an app that is dead waits for ever, and says nothing
      providers: [
        provideHttpClient(),
        provideTexts(),
        { provide: HttpBackend, useValue: { handle: (request: HttpRequest<any>) => from(this.answer(request, mustLive)) } },
        { provide: DialogService, useValue: dialogs },
        { provide: FileService, useValue: files },
        { provide: UserService, useValue: user },
      ],
    });
    const sync = TestBed.inject(SyncWorkorderService);
    await sync.queue.ready;
    return sync;
  }
  private async answer({ url, body, method }: HttpRequest<any>, mustLive: () => Promise<void> | undefined) {
    await mustLive();
    const [path, query] = url.split('api/v1/')[1].split('?');
    if (method === 'GET') {
      const data = (await this.reads(path, new URLSearchParams(query))) ?? { item: this.work, employees: [row], ...this.sections };
      return new HttpResponse({ body: { data: structuredClone(data) } });
    }
    this.sent.push({ path, body });
    const reply = await this.server(path, body, method, query);
    await mustLive();
    if (typeof reply === 'number') throw new HttpErrorResponse({ status: reply, url });
    for (const { s, t } of body.d ?? []) Object.assign(this.work, { wo_status: s }, s === 5 && { wo_last_start_time: t });
    return new HttpResponse({ body: { data: reply ?? { id: 900 } } });
  }
  /** What its user sees of the work order now. */
  get seen(): WorkOrderDetails['data'] {
    return structuredClone({ item: this.work, ...this.sections }) as never;
  }
}

/** Of somebody who works on it, as his chief has planned it. */
export const row = { wo_employee_id: 3, wo_allocated_hour: '07:30', wo_worked_time: null };
/** A call without an answer. */
export const lost = async () => {
  throw new HttpErrorInfo('HttpErrorResponse', 0);
};
/** Without a network: all of it waits. */
export const enter = async (sync: SyncWorkorderService, ...changes: Change[]) => {
  sync['api']['silentUntil'] = Infinity;
  for (const change of changes) await sync.sendOrQueue(lost, change);
  sync['api']['silentUntil'] = 0;
};
export const status = (s: WorkOrderStatus): Change => ({ kind: 'status', wo_id: 7, status: s });
export const field = (value: unknown): Change => ({
  kind: 'field',
  wo_id: 7,
  field: 'wo_impact_function',
  value,
  says: `Impact: ${value}`,
});
export const feedback = (text: string): Change => ({ kind: 'feedback', wo_id: 7, text });
export const tick: Change = { kind: 'task', wo_id: 7, wo_task_id: 3, name: 'Oil', code: 1 };
export const addPhoto = ({ queue }: SyncWorkorderService, name = 'a.jpg') =>
  queue.add([queue.entryOf({ kind: 'file', page: 'wo', target_id: 7, wo_id: 7, path: name, name, ext: 'jpg', origin: 'Camera' })]);

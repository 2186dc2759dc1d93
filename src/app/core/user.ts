import { Id } from './id';

/** Where the token lies that opens the next session. */
export const REFRESH_TOKEN = 'mobile_refresh_token';

/** Where the name lies with which the last user signed in by password. */
export const SAVED_LOGIN = 'login';
export interface SavedLogin {
  username: string;
  remember_me: boolean | 'true';
  /** Only in records of earlier versions; now it lies in the protected store. */
  password?: string;
}

/** The user's right on one feature: page id, module, level 0 none, 1 read, 2 write. */
export interface UserRight {
  p: number;
  m: number;
  u: number | string;
}
/** A grant in a workflow: 0, 1, or the work-order type codes for which it holds. */
export interface WorkflowRight {
  i: number;
  v: number | string;
}
export interface PageWorkflowRight {
  page_id: number;
  valid_id: number;
}

/** The signed-in user. */
export class User {
  user_id: Id | null = null;
  id: Id = -1;
  code = '';
  name = '';
  push_id: string | null = null;
  date_format = '';
  email = '';
  phone = '';
  user_email = '';
  user_phone: Id | null = null;
  site_id: Id | null = null;
  speciality_id: Id | null = null;
  role: Id | null = null;
  is_admin = 0;
  need_mfa = 0;
  need_pwd = 0;
  role_can_be_wo_resp = 0;
  user_rights: UserRight[] = [];
  workflows: WorkflowRight[] = [];
  jsWorflows: PageWorkflowRight[] = [];
  canConfirm = false;
  translations = '';
  language = 'en';
  /** The board of the home tab: 0 requester, 1 manager, 2 technician, 3 stock keeper */
  homepage = 0;
  chat_account = '';
  socket = { protocol: '', port: '' };
  location = { id: -1, code: '', name: '' };
  stock = { id: -1, code: '', name: '' };

  /** Fields that the record lacks, or that hold nothing, keep their defaults. */
  constructor(record: Partial<User> = {}) {
    for (const field of Object.keys(this) as (keyof User)[]) {
      if (record[field]) Object.assign(this, { [field]: record[field] });
    }
  }
}

export interface LoginReply {
  refresh_token: string;
  data: { jwt: string; user: Partial<User>; last_update?: string };
}

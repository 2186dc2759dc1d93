/*
 * Reads and changes machine error messages entirely through `Resource`, which takes its address
 * and options from the three fields here.
 */
import { Injectable } from '@angular/core';
import { CallOptions, url } from '../api';
import { Resource } from '../resource';

/** Error messages that machines show. */
@Injectable({ providedIn: 'root' })
export class ErrMessageService extends Resource {
  protected path = url`engineering/error_messages`;
  protected override recordLists = ['wo_error_messages'];
  protected override list: CallOptions = { cache: 60 };
}

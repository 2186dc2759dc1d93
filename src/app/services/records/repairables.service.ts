import { Injectable } from '@angular/core';
import { CallOptions, url } from '../api';
import { Resource } from '../resource';

@Injectable({ providedIn: 'root' })
export class RepairablesService extends Resource {
  protected path = url`assets/repairables`;
  protected override list: CallOptions = { cache: 60 };

  override read(code: string) {
    return this.api.get(url`assets/repairables/${code}?with_details`, {}, { lists: ['parameter', 'documents', 'bom'] });
  }
}

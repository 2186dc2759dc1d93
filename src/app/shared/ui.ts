import { IONIC } from '../core/ionic';
import { AttachmentsComponent } from './attachments.component';
import { BadgeStatusComponent } from './badge-status.component';
import { ConvertDatetimePipe } from './convert-datetime.pipe';
import { DatetimeComponent } from './datetime.component';
import { FormComponent } from './form.component';
import { FreefieldsComponent } from './freefields.component';
import { HeaderComponent } from './header.component';
import { LinesComponent } from './lines.component';
import { ListComponent } from './list.component';
import { LoadingStatusComponent } from './loading-status.component';

/** What every page and modal imports: the framework and the shared blocks. */
export const UI = [
  IONIC,
  AttachmentsComponent,
  BadgeStatusComponent,
  ConvertDatetimePipe,
  DatetimeComponent,
  FormComponent,
  FreefieldsComponent,
  HeaderComponent,
  LinesComponent,
  ListComponent,
  LoadingStatusComponent,
];

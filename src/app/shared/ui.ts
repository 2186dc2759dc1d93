import { IONIC } from '../core/ionic';
import { BadgeStatusComponent } from './display/badge-status.component';
import { ConvertDatetimePipe } from './display/convert-datetime.pipe';
import { QuantityPipe } from './display/quantity.pipe';
import { TextComponent } from './display/text.component';
import { AttachmentsComponent } from './files/attachments.component';
import { DatetimeComponent } from './form/datetime.component';
import { FormComponent } from './form/form.component';
import { ListComponent } from './list/list.component';
import { RowDirective } from './list/row.directive';
import { SegmentsComponent } from './list/segments.component';
import { HeaderComponent } from './page/header.component';
import { LinesComponent } from './lines/lines.component';
import { LoadingStatusComponent } from './page/loading-status.component';
import { StepsComponent } from './page/steps.component';

/** What every page and modal imports: the framework and the shared blocks. */
export const UI = [
  IONIC,
  AttachmentsComponent,
  BadgeStatusComponent,
  ConvertDatetimePipe,
  DatetimeComponent,
  FormComponent,
  HeaderComponent,
  LinesComponent,
  ListComponent,
  LoadingStatusComponent,
  QuantityPipe,
  RowDirective,
  SegmentsComponent,
  StepsComponent,
  TextComponent,
];

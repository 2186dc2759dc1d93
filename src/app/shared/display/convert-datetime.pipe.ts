import { Pipe, PipeTransform, inject } from '@angular/core';
import { UserService } from '../../core/user.service';

/** The server's date or time in the user's pattern. */
@Pipe({ name: 'convertDatetime' })
export class ConvertDatetimePipe implements PipeTransform {
  private userService = inject(UserService);

  transform(value: string | null | undefined, field: 'date_s' | 'date_time_s' | 'time_H_m' = 'date_time_s'): string {
    return this.userService.convertDateTime(value, field);
  }
}

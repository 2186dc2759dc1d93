import { Pipe, PipeTransform } from '@angular/core';

/** What stands in the store is only read. This is typed into: `[line]="task | copied"`, another copy for each new reading. */
@Pipe({ name: 'copied' })
export class CopiedPipe implements PipeTransform {
  transform<T extends object>(stored: T): T {
    return { ...stored };
  }
}

import { Pipe, PipeTransform } from '@angular/core';
import { writtenNumber } from '../../core/number';

/** A number with the decimal sign of the user's language, as fields show it. */
@Pipe({ name: 'quantity' })
export class QuantityPipe implements PipeTransform {
  transform = writtenNumber;
}

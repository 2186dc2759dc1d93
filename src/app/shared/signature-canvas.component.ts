/*
 * Lets the user write on a canvas with signature_pad, which is loaded once the view is there.
 * Until then `pad` is undefined: `isEmpty` answers true and `read` an empty string. Afterwards the
 * inputs decide what is drawn and whether the pad listens, and `read` gives the drawing as a data
 * URL.
 */
import { AfterViewInit, Component, ElementRef, Input, OnChanges, OnDestroy, ViewChild } from '@angular/core';
import type SignaturePad from 'signature_pad';

/** White paper to write on, as wide as its place. */
@Component({
  selector: 'app-signature-canvas',
  styles: `
    :host {
      display: block;
      background: #fff;
    }
    canvas {
      display: block;
      width: 100%;
      touch-action: none;
    }
  `,
  template: `<canvas #canvas [style.height.px]="height"></canvas>`,
})
export class SignatureCanvasComponent implements AfterViewInit, OnChanges, OnDestroy {
  @ViewChild('canvas') private canvas!: ElementRef<HTMLCanvasElement>;
  @Input({ required: true }) height!: number;
  @Input() thick = false;
  @Input() frozen = false;
  @Input() picture = '';
  private pad?: SignaturePad;
  private shown = '';

  async ngAfterViewInit() {
    const { default: Pad } = await import('signature_pad');
    const element = this.canvas.nativeElement;
    // Without this the canvas would keep its default of 300 by 150 pixels, and strokes would land
    // beside the pen. Setting a size also wipes a canvas, so it comes before anything is drawn.
    element.width = element.clientWidth;
    element.height = this.height;
    const [minWidth, maxWidth] = this.thick ? [5, 7] : [2, 3];
    this.pad = new Pad(element, { minWidth, maxWidth, backgroundColor: 'rgb(255,255,255)' });
    // Changes that came while the library was loading were passed over for want of a pad; they are
    // applied now.
    this.ngOnChanges();
  }
  ngOnChanges() {
    if (!this.pad) return;
    // `shown` keeps a change of another input, such as `frozen`, from drawing the same picture
    // again over what was written since.
    if (this.picture && this.picture !== this.shown) this.draw(this.picture);
    if (this.frozen) this.pad.off();
    else this.pad.on();
  }
  ngOnDestroy() {
    this.pad?.off();
  }

  isEmpty(): boolean {
    return !this.pad || this.pad.isEmpty();
  }
  read(): string {
    return this.pad && !this.pad.isEmpty() ? this.pad.toDataURL() : '';
  }
  draw(picture: string) {
    this.shown = picture;
    const { clientWidth: width } = this.canvas.nativeElement;
    this.pad?.fromDataURL(picture, { width, height: this.height });
  }
  clear() {
    // Forgotten, so that the same picture can be drawn again.
    this.shown = '';
    this.pad?.clear();
  }
}

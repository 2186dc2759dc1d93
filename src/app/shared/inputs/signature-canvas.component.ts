import { AfterViewInit, Component, ElementRef, Input, OnChanges, OnDestroy, SimpleChanges, ViewChild } from '@angular/core';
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
  /** The picture under the strokes. */
  private shown = '';
  private sized = false;
  /** The pad measures its strokes in the canvas's own points: they follow when the phone is turned or the place appears. */
  private resized = new ResizeObserver(() => this.fit());

  async ngAfterViewInit() {
    const { default: Pad } = await import('signature_pad');
    const [minWidth, maxWidth] = this.thick ? [5, 7] : [2, 3];
    this.pad = new Pad(this.canvas.nativeElement, { minWidth, maxWidth, backgroundColor: 'rgb(255,255,255)' });
    this.shown = this.picture;
    this.resized.observe(this.canvas.nativeElement);
    this.ngOnChanges({});
  }
  ngOnChanges({ picture }: SimpleChanges) {
    if (!this.pad) return;
    if (picture && this.picture) this.draw(this.picture);
    else if (picture?.previousValue && picture.previousValue === this.shown) this.clear(); // the record has none any more
    if (this.frozen) this.pad.off();
    else this.pad.on();
  }
  ngOnDestroy() {
    this.resized.disconnect();
    this.pad?.off();
  }
  private fit() {
    const element = this.canvas.nativeElement;
    const { clientWidth: width, clientHeight: height } = element;
    const ratio = devicePixelRatio;
    if (!width || element.width === Math.round(width * ratio)) return;
    const drawn = this.pad!.toData().length ? this.read() : this.shown;
    this.sized = true;
    Object.assign(element, { width: Math.round(width * ratio), height: Math.round(height * ratio) });
    element.getContext('2d')!.scale(ratio, ratio);
    this.pad!.clear();
    if (drawn) this.draw(drawn);
  }

  isEmpty(): boolean {
    return !this.pad || this.pad.isEmpty();
  }
  /** Whether the user has signed: what stands here isn't only the given picture. */
  get isDrawn(): boolean {
    return !this.isEmpty() && (this.pad!.toData().length > 0 || this.shown !== this.picture);
  }
  read(): string {
    return this.pad && !this.pad.isEmpty() ? this.pad.toDataURL() : '';
  }
  /** Draws the picture as large as fits, in its own proportions. */
  async draw(picture: string) {
    this.shown = picture;
    if (!this.sized) return;
    const image = Object.assign(new Image(), { src: picture });
    await image.decode();
    const { clientWidth, clientHeight } = this.canvas.nativeElement;
    const factor = Math.min(clientWidth / image.width, clientHeight / image.height);
    const [width, height] = [image.width * factor, image.height * factor];
    this.pad?.clear(); // the picture may cover only a part
    await this.pad?.fromDataURL(picture, { width, height, xOffset: (clientWidth - width) / 2, yOffset: (clientHeight - height) / 2 });
  }
  clear() {
    this.shown = '';
    this.pad?.clear();
  }
}

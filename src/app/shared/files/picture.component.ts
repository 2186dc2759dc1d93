import { HttpClient } from '@angular/common/http';
import { Component, Input, OnChanges, OnDestroy, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { answer } from '../../core/failure';
import { UrlService } from '../../core/url.service';

/** A small picture in a row. Addresses on the server need the session's token; what can't be shown leaves a placeholder. */
@Component({
  selector: 'app-picture',
  imports: [IonIcon],
  styles: `
    :host {
      display: grid;
      place-items: center;
      flex: none;
      overflow: hidden;
      width: 48px;
      height: 48px;
      border-radius: 8px;
      background: var(--ion-color-light);
      color: var(--orb-quiet);
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
  template: `
    @if (shown) {
      <img alt="" [src]="shown" (error)="shown = ''" />
    } @else {
      <ion-icon [name]="icon" aria-hidden="true" />
    }
  `,
})
export class PictureComponent implements OnChanges, OnDestroy {
  private http = inject(HttpClient);
  private urls = inject(UrlService);
  /** A data address, one on the server (whole or without the host), or one elsewhere. */
  @Input() path?: string | null;
  /** Shown without a picture. */
  @Input() icon = 'image-outline';
  shown = '';
  private held = '';

  async ngOnChanges() {
    this.release();
    const { path } = this;
    const own = path && new URL(path, this.urls.purl).href.startsWith(`${this.urls.purl}/`) && !path.startsWith('data:');
    if (!own) {
      this.shown = path ?? '';
      return;
    }
    const below = new URL(path, this.urls.purl).pathname.replace(/^\/(orbek\/)?/, '');
    const content = await answer(this.http.get(below, { responseType: 'blob' })).catch(() => undefined);
    if (!content || path !== this.path) return;
    this.shown = this.held = URL.createObjectURL(content);
  }
  ngOnDestroy() {
    this.release();
  }
  private release() {
    URL.revokeObjectURL(this.held);
    this.shown = this.held = '';
  }
}

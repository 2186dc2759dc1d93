/*
 * Wraps the Quill editor, which is loaded only when such a component starts. `ngOnInit` fetches
 * the library, then the stylesheet of the theme, and only then builds the editor, fills in the
 * default text and begins to report changes as plain text. What the editor is built with is read
 * that once; title, height and position are bound in the template and follow later changes.
 */
import { Component, ElementRef, EventEmitter, Input, OnInit, Output, ViewChild, ViewEncapsulation, inject } from '@angular/core';
import type Quill from 'quill';
import { IONIC } from '../core/ionic';

/**
 * Quill takes `false` as its normal size, and an empty list of colours as the theme's own choice.
 */
const tools = [
  ['bold', 'italic', 'underline', { color: [] }],
  [{ list: 'ordered' }, { list: 'bullet' }],
  [{ size: ['small', false, 'large', 'huge'] }],
];

/** Long texts with some formatting. Hosts store the plain text. */
@Component({
  selector: 'app-rich-text-editor',
  imports: [IONIC],
  encapsulation: ViewEncapsulation.None, // the editor's own elements take the theme's colours too
  styles: `
    app-rich-text-editor {
      display: block;

      .ql-toolbar.ql-toolbar,
      .ql-container.ql-container {
        border: 0;
        font: inherit;
      }
      .ql-snow.ql-toolbar {
        border-bottom: 1px solid var(--orb-line);
      }
      .ql-editor.ql-blank::before {
        font-style: normal;
        color: var(--ion-placeholder-color);
      }
      .outset .ql-editor {
        min-height: inherit;
        padding: 0;
        line-height: 1.5;
      }
      .ql-snow {
        .ql-picker {
          color: inherit;
        }
        .ql-picker-options {
          background: var(--orb-surface);
        }
        .ql-stroke {
          stroke: currentcolor;
        }
        .ql-fill {
          fill: currentcolor;
        }
        .ql-active {
          color: var(--ion-color-primary);
        }
      }
    }
  `,
  template: `
    @if (title) {
      <ion-item-divider>{{ title | translate }}</ion-item-divider>
    }
    <div [class]="position === 'inset' ? 'orb-card' : 'outset'"><div #editor class="editor" [style.min-height]="height"></div></div>
  `,
})
export class RichTextEditorComponent implements OnInit {
  private host: HTMLElement = inject(ElementRef).nativeElement;
  @ViewChild('editor', { static: true }) private editor!: ElementRef<HTMLElement>;
  @Input() title = '';
  @Input() height = '80px';
  /**
   * Plain text, read once: a later value doesn't replace what is in the editor.
   */
  @Input() defaultValue = '';
  @Input() placeholder = '';
  @Input() position: 'inset' | 'outset' = 'inset';
  /** True: the tools stand above the text; false: they show beside selected text. */
  @Input() displayToolsBar = false;
  @Input() readonly = false;
  @Output() contentChanged = new EventEmitter<{ text: string }>();

  async ngOnInit() {
    const { default: Editor } = await import('quill');
    const theme = this.displayToolsBar ? 'snow' : 'bubble';
    // Awaited before the editor is built, so that it doesn't stand there unstyled while the file
    // loads.
    await loadStyle(`assets/quill/quill.${theme}.css`);
    const { placeholder, readonly: readOnly } = this;
    const quill: Quill = new Editor(this.editor.nativeElement, {
      theme,
      placeholder,
      readOnly,
      bounds: this.host,
      modules: { toolbar: tools },
    });
    // "silent" raises no change, and the listener comes after it: the host hears only of what
    // changes later, not of its own default.
    if (this.defaultValue) quill.setText(this.defaultValue, 'silent');
    // Quill ends its text with a line break of its own: "Hello\n" is reported as "Hello", an
    // emptied editor as "". Just one is cut off, so empty lines that the user typed at the end
    // stay.
    quill.on('text-change', () => this.contentChanged.emit({ text: quill.getText().replace(/\n$/, '') }));
  }
}

function loadStyle(href: string): Promise<void> {
  // The link stays in the head when an editor goes, and the next one with this theme uses it
  // again.
  if (document.querySelector(`link[href="${href}"]`)) return Promise.resolve();
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href });
  document.head.append(link);
  // A failed load resolves too: the editor then opens without its style rather than not at all.
  return new Promise((loaded) => (link.onload = link.onerror = () => loaded()));
}

import {
  Component,
  ElementRef,
  EventEmitter,
  Input,
  OnChanges,
  OnInit,
  Output,
  SimpleChanges,
  ViewChild,
  ViewEncapsulation,
  inject,
} from '@angular/core';
import type Quill from 'quill';
import { IONIC } from '../../core/ionic';
import { TranslationService } from '../../core/translation.service';
import { isMarkup } from '../values';

const tools = [
  ['bold', 'italic', 'underline', { color: [] }],
  [{ list: 'ordered' }, { list: 'bullet' }],
  [{ size: ['small', false, 'large', 'huge'] }],
];
/**
 * All that a text may hold: what the tools offer, and what other editors write. Frames and the like aren't among it: their pages would be
 * the choice of whoever wrote the text.
 */
const formats = [
  ...['ql-align', 'ql-font', 'ql-size'], // written as classes; the styles of that name come after them, as the last one is what is written
  ...['align', 'font', 'size', 'color', 'background', 'bold', 'italic', 'underline', 'strike', 'script', 'code', 'link', 'image'],
  ...['header', 'blockquote', 'code-block', 'list', 'indent', 'direction', 'table'],
];

/** What stands in the editor: without its formatting, and with it. Both are '' when nothing does. */
export interface RichText {
  text: string;
  html: string;
}

/** Long texts with some formatting. A host whose record holds plain text keeps `text`, one with markup `html`. */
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
      .outset {
        padding: 9px var(--orb-3);
        border: 1.5px solid var(--orb-edge);
        border-radius: 8px;
      }
      .outset .ql-editor {
        min-height: inherit;
        padding: 0;
        line-height: 1.5;
        &::before {
          inset-inline: 0; /* the placeholder */
        }
      }
      .ql-toolbar.ql-toolbar :is(button, .ql-picker) {
        min-width: 44px;
        height: 44px;
      }
      .ql-toolbar button svg {
        width: 22px;
        height: 22px;
        margin: auto;
      }
      .ql-toolbar .ql-picker-label {
        display: flex;
        align-items: center;
      }
      .orb-card {
        overflow: visible; /* its lists of sizes and colours are longer than a short text */
      }
      .ql-snow {
        .ql-picker-options {
          background: var(--orb-surface);
        }
        button,
        .ql-picker,
        .ql-picker-label,
        .ql-picker-item {
          color: inherit !important;
        }
        .ql-active.ql-active,
        .ql-selected.ql-selected {
          color: var(--ion-color-primary) !important;
        }
        .ql-stroke {
          stroke: currentcolor !important;
        }
        .ql-fill {
          fill: currentcolor !important;
        }
      }
    }
  `,
  template: `
    @if (heading) {
      <ion-item-divider>{{ heading | translate }}</ion-item-divider>
    }
    <div [class]="position === 'inset' ? 'orb-card' : 'outset'"><div #editor class="editor" [style.min-height]="height"></div></div>
  `,
})
export class RichTextEditorComponent implements OnInit, OnChanges {
  private host: HTMLElement = inject(ElementRef).nativeElement;
  private translate = inject(TranslationService);
  private quill?: Quill;
  /** What the host heard last. It comes back as the input, while the user types on. */
  private told?: RichText;
  @ViewChild('editor', { static: true }) private editor!: ElementRef<HTMLElement>;
  @Input() heading = '';
  @Input() height = '80px';
  /** The text to show and edit, plain or markup. */
  @Input() defaultValue = '';
  @Input() placeholder = '';
  @Input() position: 'inset' | 'outset' = 'inset';
  /** True: the tools stand above the text; false: they show beside selected text. */
  @Input() displayToolsBar = false;
  @Input() readonly = false;
  @Output() contentChanged = new EventEmitter<RichText>();

  async ngOnInit() {
    const { default: Editor } = await import('quill');
    const theme = this.displayToolsBar ? 'snow' : 'bubble';
    await loadStyle(`assets/quill/quill.${theme}.css`);
    keepForeignStyles(Editor);
    const quill = new Editor(this.editor.nativeElement, {
      theme,
      placeholder: this.placeholder,
      readOnly: this.readonly,
      bounds: this.host,
      formats,
      modules: { toolbar: tools, table: true },
    });
    const Delta = Editor.import('delta');
    quill.clipboard.addMatcher('script, iframe', () => new Delta()); // nor what is written inside them
    this.nameTools();
    this.quill = quill;
    quill.on('text-change', () => {
      const text = quill.getText().replace(/\n$/, '');
      const html = quill.getLength() > 1 ? quill.getSemanticHTML().replaceAll('&nbsp;', ' ') : '';
      this.told = { text, html };
      this.contentChanged.emit(this.told);
    });
    this.show(); // last: some markup makes it fail, and what is typed then has to be stored all the same
  }
  ngOnChanges({ defaultValue, readonly }: SimpleChanges) {
    if (readonly) this.quill?.enable(!this.readonly);
    const { text, html } = this.told ?? {};
    if (defaultValue && ![text, html].includes(this.defaultValue)) this.show();
  }
  /** The editor names its tools in English, or not at all. */
  private nameTools() {
    for (const tool of this.host.querySelectorAll('.ql-toolbar :is(button, .ql-picker)')) {
      const [, name] = /ql-(bold|italic|underline|list|color|size)/.exec(tool.className)!;
      const text = this.translate.instant(`TEXT_P.${(tool.getAttribute('value') || name).toUpperCase()}`);
      (tool.querySelector('.ql-picker-label') ?? tool).ariaLabel = text;
    }
  }
  /** Of markup the editor takes only what it knows itself: no scripts, and nothing that reaches out of its box. */
  private show() {
    const { quill, defaultValue } = this;
    this.told = undefined;
    if (isMarkup(defaultValue)) quill?.setContents(quill.clipboard.convert({ html: defaultValue }), 'silent');
    else quill?.setText(defaultValue, 'silent');
  }
}

/** Sizes, fonts and alignment stay as other editors have written them, and show outside this one. */
function keepForeignStyles(Editor: typeof Quill) {
  const { Scope, StyleAttributor } = Editor.import('parchment');
  const HUGE = 'xx-large'; // the only size that has another name here
  class Size extends StyleAttributor {
    override add(node: HTMLElement, value: string) {
      return super.add(node, value === 'huge' ? HUGE : value);
    }
    override value(node: HTMLElement) {
      const value = super.value(node);
      return value === HUGE ? 'huge' : value;
    }
  }
  const styles = [
    new Size('size', 'font-size', { scope: Scope.INLINE }),
    new StyleAttributor('font', 'font-family', { scope: Scope.INLINE }),
    new StyleAttributor('align', 'text-align', { scope: Scope.BLOCK }),
  ];
  for (const style of styles) Editor.register(`formats/${style.attrName}`, style, true);
}

function loadStyle(href: string): Promise<void> {
  if (document.querySelector(`link[href="${href}"]`)) return Promise.resolve();
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href });
  document.head.append(link);
  return new Promise((loaded) => (link.onload = link.onerror = () => loaded()));
}

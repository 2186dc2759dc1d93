/*
 * Starts the application with its router, page handling, HTTP session, texts and error handler.
 * Routes are preloaded by the strategy in `BackgroundLoading`, and a start that fails is logged to
 * the console.
 */
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { ErrorHandler, provideZoneChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { RouteReuseStrategy, Router, provideRouter, withComponentInputBinding, withPreloading, withRouterConfig } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { RootComponent } from './app/app.component';
import { BackgroundLoading } from './app/core/background-loading';
import { AppErrorHandler } from './app/core/error-handler';
import { sessionInterceptor } from './app/core/session.interceptor';
import { provideTexts } from './app/core/translation.service';
import { routes } from './app/routes';
import { PageRouter, PageStrategy } from './app/shared/page/page-stack';

// Component input binding is what fills inputs such as `id`, `line` and `type` on the pages from
// path and query parameters; without it they would keep their defaults. The wish for reduced
// motion is read once here, so changing it later takes effect at the next start.
bootstrapApplication(RootComponent, {
  providers: [
    provideZoneChangeDetection({ eventCoalescing: true }),
    provideIonicAngular({
      mode: 'md',
      swipeBackEnabled: true,
      focusManagerPriority: ['heading', 'content'],
      animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
    }),
    { provide: Router, useClass: PageRouter },
    { provide: RouteReuseStrategy, useClass: PageStrategy },
    { provide: ErrorHandler, useClass: AppErrorHandler },
    provideHttpClient(withInterceptors([sessionInterceptor])),
    provideTexts(),
    provideRouter(
      routes,
      withComponentInputBinding(),
      withPreloading(BackgroundLoading),
      withRouterConfig({ canceledNavigationResolution: 'computed' }), // whoever stays on a page keeps his way back
    ),
  ],
}).catch((failure) => console.error(failure));

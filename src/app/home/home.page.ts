import { Component, inject } from '@angular/core';
import { UserService } from '../core/user.service';
import { UI } from '../shared/ui';

@Component({
  selector: 'app-tab1',
  imports: [UI],
  template: `
    <ion-header class="orb-brand-header">
      <ion-toolbar
        ><ion-title>{{ user.getEmployee() }}</ion-title></ion-toolbar
      >
    </ion-header>
    <ion-content />
  `,
})
export default class HomePage {
  user = inject(UserService);
}

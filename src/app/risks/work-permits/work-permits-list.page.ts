/*
 * Lists the kinds of work permits by handing a description of the list to app-record-tiles. The
 * page has no markup of its own; what is particular to it is browse, which fits the server's rows
 * to the tiles.
 */
import { Component, inject } from '@angular/core';
import { codeAndName } from '../../core/labels';
import { WpService } from '../../services/records/work-permit-type.service';
import { RecordTilesComponent, TileKind } from '../../shared/list/record-tiles.component';
import { rights } from '../rights';

interface WorkPermitTile {
  code: string;
  name: string;
}

/** The kinds of work permits. */
@Component({
  selector: 'app-work-permits-list',
  imports: [RecordTilesComponent],
  template: `<app-record-tiles [kind]="kind" />`,
})
export default class WorkPermitsListPage {
  private wpService = inject(WpService);
  kind: TileKind<WorkPermitTile> = {
    title: 'WORK_PERMIT',
    page: '/risks/work-permits',
    form: '/risks/work-permits',
    right: rights.workPermits,
    heading: codeAndName,
    browse: async (query) => {
      const { data } = await this.wpService.browse({ ...query, data_type: 'tablesorter' });
      // Tiles know code and name, so wp_code 'A' and wp_name 'Roof' become code 'A' and name
      // 'Roof', and other fields of a row are dropped. The spread keeps whatever else data holds
      // beside items.
      return { data: { ...data, items: data.items.map(({ wp_code: code, wp_name: name }) => ({ code, name })) } };
    },
  };
}

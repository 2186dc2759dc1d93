/*
 * Handles locations through `Resource` and their structure through separate addresses under
 * `assets/structures`. People responsible for a location are added and deleted below the location
 * itself.
 */
import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { url } from '../api';
import { Resource } from '../resource';

@Injectable({ providedIn: 'root' })
export class LocationService extends Resource {
  protected path = url`assets/locations`;

  readStructures(id: Id) {
    return this.api.get(url`assets/structures/${id}`);
  }
  updateStructure(id: Id, structure: object) {
    return this.api.put(url`assets/structures/${id}`, structure);
  }
  updateAssetStructure(id: Id, structure: object) {
    // Puts to `assets` below the structure, so it does not replace `updateStructure`, which puts
    // to the structure itself.
    return this.api.put(url`assets/structures/${id}/assets`, structure);
  }
  browseStructuresAssets(id: Id, asset: Id) {
    return this.api.get(url`assets/structures/${id}/assets/${asset}`);
  }
  addResponsible(id: Id, line: object) {
    return this.api.post(url`assets/locations/${id}/responsible/`, line);
  }
  deleteResponsible(id: Id, line: Id) {
    return this.api.delete(this.at(id, 'responsible', line));
  }
}

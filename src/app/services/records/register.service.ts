import { Injectable } from '@angular/core';
import { Id } from '../../core/id';
import { Query, url } from '../api';
import { ListReply, Resource } from '../resource';
import { Asset, AssetDetails, AssetExchange, AssetMovement, AssetTile } from './asset';

/** The asset register and its location tree. */
@Injectable({ providedIn: 'root' })
export class RegisterService extends Resource<Asset, AssetTile, { details: AssetDetails }> {
  protected path = url`assets/register`;
  protected override recordLists = ['characteristic', 'parameter', 'document', 'attachment', 'bom', 'mp', 'mr', 'wo'].map(
    (list) => `details.${list}`,
  );

  override browse(query: Query): Promise<ListReply<AssetTile>> {
    return this.api.get(url`assets/register?with_base64`, query, { cache: 60 });
  }
  /** The asset with what belongs to it. */
  readDetails(code: string, cache = 0) {
    return this.read(code, { with_details: 1, from: 'mobile' }, { cache });
  }
  /** For pages below the asset's own: they open at once with what that one has read. */
  readOpened(code: string) {
    return this.readDetails(code, 600);
  }
  browseStructure(parent: Id, from_level: number, q: string): Promise<ListReply> {
    return this.api.get(url`assets/structure_lazy/${parent}`, { from_level, q }, { cache: 60 });
  }
  /** The assets below a node of the tree, 100 a page. */
  browseAssetStructure(node: Id, q: string, p: number): Promise<ListReply<AssetTile>> {
    return this.api.get(url`assets/structure_lazy/${node}/assets?with_base64`, { q, p }, { cache: 60 });
  }
  /** The asset that carries an NFC or RFID tag. */
  readEpcRfid(tag: string) {
    return this.api.get(url`assets/register_epc_rfid/${tag}`);
  }
  browseWoHistory(code: string, query: Query): Promise<ListReply> {
    return this.api.get(this.at(code, 'history'), query);
  }
  getFaultTree(code: string, options: Query): Promise<ListReply> {
    return this.api.get(url`assets/register/${code}/fault_tree_advanced/`, options, { omit: 'null' });
  }
  getCalibration(asset: Id): Promise<ListReply> {
    return this.api.get(url`assets/register/${asset}/calibrations/`);
  }
  patchCalibration(code: Id, field: string, value: unknown) {
    return this.api.patch(url`assets/register/${code}/calibrations/`, { field, value });
  }
  submitDisposal(code: string, submit_to: Id) {
    return this.api.post(url`assets/register/${code}/disposal_submit/`, { submit_to });
  }
  patchDisposal(code: string, field: string, value: unknown) {
    return this.api.patch(url`assets/register/${code}/disposal/`, { field, value });
  }
  validDisposal(code: string) {
    return this.api.post(url`assets/register/${code}/disposal/`);
  }
  /** The asset's present movement; none when it has never moved. */
  readMovement(code: string): Promise<{ data: { item?: AssetMovement | null } }> {
    return this.api.get(this.at(code, 'movements'));
  }
  addMovement(code: string, movement: AssetMovement) {
    return this.api.post(this.at(code, 'movements'), movement);
  }
  updateMovement(code: string, id: Id, movement: Partial<AssetMovement>) {
    return this.api.put(this.at(code, 'movements', id), movement);
  }
  addExchange(exchange: AssetExchange) {
    return this.api.post(url`assets/register_exchanges`, exchange);
  }
  validExchange(id: Id) {
    return this.api.post(url`assets/register_exchanges/${id}/valid`);
  }
  declineExchange(id: Id) {
    return this.api.post(url`assets/register_exchanges/${id}/decline`);
  }
  addTaskCollections(code: string, task: { name: string; wo_task_id: Id | null; wo_id: Id }) {
    return this.api.post(url`assets/register/${code}/tasks_collected/`, task);
  }
  browseDetails(code: string, section: string): Promise<ListReply> {
    return this.api.get(this.at(code, 'details', section));
  }
  downloadDocument(code: string, document: Id) {
    return this.api.file(this.at(code, 'documents', document));
  }
  duplicate(code: string, body: object) {
    return this.api.post(url`assets/register/${code}/duplicate/`, body);
  }
  browseBOM(code: string, query: Query): Promise<ListReply> {
    return this.api.get(url`assets/register/${code}/bom/`, query);
  }
  addBOM(code: string, line: object) {
    return this.api.post(url`assets/register/${code}/bom/`, line);
  }
  deleteBOM(code: string, line: Id) {
    return this.api.delete(this.at(code, 'bom', line));
  }
  addReplacement(code: string, line: object) {
    return this.api.post(url`assets/register/${code}/replacement/`, line);
  }
  deleteReplacement(code: string, line: Id) {
    return this.api.delete(this.at(code, 'replacement', line));
  }
  addSpReplacement(code: string, line: object) {
    return this.api.post(url`assets/register/${code}/sp_replacement/`, line);
  }
  deleteSpReplacement(code: string, line: Id) {
    return this.api.delete(this.at(code, 'sp_replacement', line));
  }
}

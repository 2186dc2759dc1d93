/*
 * Describes error messages to the shared list and record pages, with one set of fields for both
 * reading and editing, and the work orders in which a message occurred as related rows.
 */
import type { Id } from '../../core/id';
import { words } from '../../core/labels';
import { ErrMessageService } from '../../services/records/error-message.service';
import type { RecordKind } from '../../shared/records/record-kind';
import { rights } from '../rights';

/**
 * The initial values are those of a new record: a null id and empty texts.
 */
class ErrorMessage {
  error_message_id: Id | null = null;
  error_message = '';
  error_message_description = '';
  error_message_creator = '';
  error_message_creation_time = '';
  error_message_updater = '';
  error_message_last_update_time = '';
}

export const errorMessages: RecordKind<ErrorMessage> = {
  title: 'ERROR_MESSAGE',
  page: '/engineering/error-message',
  right: rights.errorMessages,
  service: ErrMessageService,
  blank: () => new ErrorMessage(),
  // The form leaves out who created or changed the message and when; the reading view shows them.
  cards: (isForm) => [
    [
      { key: 'error_message', label: 'ERROR_MESSAGE', required: true },
      { key: 'error_message_creation_time', label: 'CREATION_TIME', kind: 'date-time', hidden: isForm },
      { key: 'error_message_creator', label: 'CREATOR', hidden: isForm },
      { key: 'error_message_last_update_time', label: 'LAST_UPDATE_TIME', kind: 'date-time', hidden: isForm },
      { key: 'error_message_updater', label: 'UPDATER', hidden: isForm },
      { key: 'error_message_description', label: 'DESCRIPTION', kind: 'rich-text', placeholder: 'DIALOG.INPUT_DESCRIPTION' },
    ],
  ],
  related: [
    {
      title: 'HISTORY',
      rows: 'wo_error_messages',
      // Each related row shows the work order as its text and the asset as its note.
      text: ({ wo_id, wo_name }) => words(wo_id, wo_name),
      notes: ({ asset_code, asset_name }) => [words(asset_code, asset_name)],
      // Goes by the work order's id, not by that of the error message.
      link: ({ wo_id }) => ['/maintenance/history', wo_id],
    },
  ],
  canCancel: true,
  added: ['DIALOG.SUCCESSFUL', 'ERROR_MESSAGE_P.SAVE'],
};

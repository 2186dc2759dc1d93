/** How far a document with spare parts has come. */
export const DocumentStatus = { created: 0, preSubmitted: 1, preValidated: 2, submitted: 5, validated: 6, cancelled: 9 } as const;

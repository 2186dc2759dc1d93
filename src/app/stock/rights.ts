/** User rights on the pages of this area. */
export const rights = {
  articles: 6,
  spareParts: 14,
  receipt: 16,
  issue: 17,
  return: 18,
  adjustment: 19,
  profiles: 34,
  movements: 35,
  tools: 45,
};

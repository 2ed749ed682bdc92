const tags = (kind: string, labels: readonly string[]) =>
  labels.map((label, at) => ({ code: `${kind}-${at + 1}`, label, sort: at + 1 }))

/** What both sides can say of each other with a tap. */
export const reviewTags = {
  buyerTags: tags('buyer', ['技术好', '声音好听', '有耐心', '准时', '有趣', '会倾听', '配合默契', '态度好']),
  companionLikeTags: tags('like', ['有礼貌', '好沟通', '准时上线', '会尊重人', '玩得开心']),
  companionDislikeTags: tags('dislike', ['迟到', '言语不当', '频繁催促', '中途离开', '要求不合理']),
}

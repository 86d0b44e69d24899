// Written by scripts/handwriting/train.mjs together with the weights: a row for each answer of the
// network, with the LaTeX names that the drawing may mean.
export const handwrittenClasses: readonly string[] = String.raw`
\alpha
\beta
\gamma
\delta
\epsilon
\varepsilon
\zeta
\eta
\theta
\vartheta
\iota
\kappa
\lambda
\mu
\nu
\xi
\pi
\varpi
\rho
\varrho
\sigma
\varsigma
\tau
\upsilon
\phi \Phi
\varphi
\chi
\psi \Psi
\omega
\Gamma \ulcorner
\Delta \triangle
\Theta
\wedge \Lambda \bigwedge
\Xi
\prod \Pi
\coprod \amalg
\sum \Sigma
\Upsilon
\Omega
\pm
\mp
\times
\div
\ast
\cdot
\bullet
\circ \bigcirc \mdlgwhtcircle
\star \bigstar \bigwhitestar
\diamond \Diamond \lozenge \diamondsuit
\setminus \backslash \diagdown
\cap \bigcap
\cup \bigcup
\uplus \biguplus
\sqcap \bigsqcap
\sqcup \bigsqcup
\vee \bigvee
\veebar
\barwedge
\curlywedge
\curlyvee
\Cap
\Cup
\oplus \bigoplus
\ominus
\otimes \bigotimes
\oslash
\odot \bigodot \astrosun
\circledcirc
\circledast
\circledequal
\square \ballotbox
\boxplus
\boxminus
\boxtimes \ballotboxcross
\boxdot
\dagger
\ddagger
\wr
\dotplus
\ltimes
\rtimes
\bowtie \Join
\intercal
\triangleright \vartriangleright
\triangleleft \vartriangleleft
\nabla \bigtriangledown \triangledown
\langle
\rangle
\leq \leqslant
\geq \geqslant
\leqq
\geqq
\ll
\gg
\lll
\ggg
\lesssim
\gtrsim
\lessapprox
\gtrapprox
\lessdot
\gtrdot
\prec
\succ
\preceq \preccurlyeq
\succeq \succcurlyeq
\precsim
\succsim
\subset
\supset
\subseteq
\supseteq
\subseteqq
\supseteqq
\subsetneq \subsetneqq
\supsetneq \supsetneqq
\Subset
\Supset
\sqsubset
\sqsupset
\sqsubseteq
\sqsupseteq
\in
\ni
\notin
\not\ni
\nless
\ngtr
\nleq
\ngeq
\nprec
\nsucc
\not\subset
\not\supset
\nsubseteq
\nsupseteq
\lneq \lneqq
\gneq \gneqq
\trianglelefteq
\trianglerighteq
\ntriangleleft
\ntriangleright
\vdash
\dashv
\nvdash
\vDash \models
\nvDash
\Vdash
\Vvdash
\lessgtr
\gtrless
\lesseqgtr
\gtreqless
\coloneqq
\eqqcolon
\lfloor
\rfloor
\lceil
\rceil
\urcorner
\llcorner \rightangle
\lrcorner
\llbracket
\rrbracket
\{
\}
\lAngle
\rAngle
\lgroup
\rgroup
\equiv
\neq
\not\equiv
\sim
\nsim
\backsim
\simeq
\eqsim
\cong
\ncong
\approx
\not\approx
\approxeq
\approxident
\asymp
\doteq
\doteqdot
\fallingdotseq
\risingdotseq
\triangleq
\circeq
\wedgeq
\questeq
\bumpeq
\propto
\dblcolon
\vert \mid
\Vert \parallel
\nmid
\nparallel
\bot \perp
\top
\frown
\smile
\pitchfork
\therefore
\because
\multimap
\between
\rightarrow \longrightarrow
\searrow
\downarrow
\swarrow
\leftarrow \longleftarrow
\nwarrow
\uparrow
\nearrow
\Rightarrow \Longrightarrow
\Searrow
\Downarrow
\Swarrow
\Leftarrow \Longleftarrow
\Nwarrow
\Uparrow
\Nearrow
\leftrightarrow \longleftrightarrow
\updownarrow
\Leftrightarrow \Longleftrightarrow
\Updownarrow
\nrightarrow
\nleftarrow
\nRightarrow
\nLeftarrow
\Rrightarrow
\Lleftarrow
\mapsto \longmapsto
\mapsfrom \longmapsfrom
\hookrightarrow
\hookleftarrow
\rightharpoonup
\leftharpoonup
\rightharpoondown
\leftharpoondown
\twoheadrightarrow
\twoheadleftarrow
\rightarrowtail
\leftarrowtail
\rightrightarrows
\leftleftarrows
\rightleftarrows
\leftrightarrows
\rightleftharpoons
\leftrightharpoons
\looparrowright
\looparrowleft
\curvearrowright
\curvearrowleft
\circlearrowright
\circlearrowleft
\leadsto \rightwavearrow
\leftsquigarrow \leftwavearrow
\Rsh
\Lsh
\upharpoonright
\upharpoonleft
\downharpoonright
\downharpoonleft
\rightarrowbar
\barleftarrow
\upuparrows
\downdownarrows
\updownarrows
\carriagereturn
\lightning
\int
\iint
\iiint
\oint
\oiint
\infty
\partial
\forall
\exists
\nexists
\emptyset \diameter
\hbar
\ell
\wp
\Re
\Im
\aleph
\beth
\gimel
\eth
\mho
\complement
\neg
\angle
\measuredangle
\sphericalangle
\surd \sqrt
\ldots \cdots
\vdots
\ddots
\iddots
\parallelogram
\hrectangle
\spadesuit
\heartsuit
\clubsuit
\flat
\natural
\sharp \#
\checkmark
\ballotx
\%
\&
\S
\P
\copyright
\pounds
\text{\texteuro}
\yen
\text{\ss}
\venus
\mars
\mercury
\jupiter
\saturn
\earth
\earthground
\blacksquare
\mathbb{A}
\mathbb{B}
\mathbb{C}
\mathbb{D}
\mathbb{E}
\mathbb{F}
\mathbb{G}
\mathbb{H}
\mathbb{I}
\mathbb{J}
\mathbb{K}
\mathbb{L}
\mathbb{M}
\mathbb{N}
\mathbb{O}
\mathbb{P}
\mathbb{Q}
\mathbb{R}
\mathbb{S}
\mathbb{T}
\mathbb{U}
\mathbb{V}
\mathbb{W}
\mathbb{X}
\mathbb{Y}
\mathbb{Z}
\mathbb{1}
\mathcal{A}
\mathcal{B}
\mathcal{C}
\mathcal{D}
\mathcal{E}
\mathcal{F}
\mathcal{G}
\mathcal{H}
\mathcal{I}
\mathcal{J}
\mathcal{K}
\mathcal{L}
\mathcal{M}
\mathcal{N}
\mathcal{O}
\mathcal{P}
\mathcal{Q}
\mathcal{R}
\mathcal{S}
\mathcal{T}
\mathcal{U}
\mathcal{V}
\mathcal{W}
\mathcal{X}
\mathcal{Y}
\mathcal{Z}
`
  .trim()
  .split("\n");
